import type { PermissionChecker } from '@quorvelane/domain/permissions';
import { act, cleanup, fireEvent, render, renderHook, screen, waitFor } from '@testing-library/react';
import type { ReactNode } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { QuestionHost } from '#/components/alert/QuestionHost';
import { ViewportProvider } from '#/components/viewport';
import { WhatsAppMethodPromptProvider } from '#/components/whatsapp/WhatsAppMethodPromptProvider';
import { questions$ } from '#/device/alert/questions';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { PermissionCheckerContext } from '#/library/permissions/permissionChecker';
import { isMouseDrivenUi$ } from '#/library/theme/scaling';
import { TrackEventProvider } from '#/library/tracking/useTracking';
import { whatsappOpenMethodPreference$ } from '#/library/whatsapp/openWhatsApp';
import { openTestDatabase } from '#test/openTestDatabase';
import { windowMetrics } from '#test/windowMetrics';
import { PhoneChoiceSegment } from './PhoneChoiceSegment';
import { type ActionPatient, usePatientActions } from './usePatientActions';

const device = vi.hoisted(() => ({ copy: vi.fn(), open: vi.fn(), system: {} as object }));
vi.mock('#/device/clipboard', () => ({ copyToClipboard: device.copy }));
vi.mock('#/device/links', () => ({ links: { open: device.open } }));
vi.mock('#/library/data/liveQueries', () => ({
  useSystem: () => device.system,
  useSystemStatus: () => ({ isFirstSyncCompleted: true }),
}));
vi.mock('#/device/identity', async (original) => {
  const { identity } = await original<typeof import('#/device/identity')>();
  return { identity: { ...identity, device: { kind: 'computer', os: 'Windows', client: 'Chrome' } } };
});

const MOBILE = '+963933123456';
const OTHER_MOBILE = '+963944123456';
const LANDLINE = '+963112363000';
const track = vi.fn();
let opened: Awaited<ReturnType<typeof openTestDatabase>>;

const patientWith = (phone_numbers: string[], archived_at: string | null = null): ActionPatient => ({
  id: 'rana',
  archived_at,
  phone_numbers,
});

beforeEach(async () => {
  isMouseDrivenUi$.set(true);
  whatsappOpenMethodPreference$.set(null);
  device.copy.mockReset().mockResolvedValue(true);
  device.open.mockReset().mockResolvedValue(undefined);
  track.mockReset();
  opened = await openTestDatabase();
  device.system = { db: opened.db };
  await opened.db
    .insertInto('patient_profiles')
    .values({ id: 'rana', organization_id: 'clinic' } as never)
    .execute();
});
afterEach(async () => {
  cleanup();
  questions$.set([]);
  await opened.powersync.close();
});

const Around = ({ children }: { children: ReactNode }) => (
  <SafeAreaProvider initialMetrics={windowMetrics}>
    <LocaleProvider locale="ar-SY">
      <TrackEventProvider value={track}>
        <ViewportProvider width={1024} height={768}>
          <WhatsAppMethodPromptProvider>{children}</WhatsAppMethodPromptProvider>
          <QuestionHost />
        </ViewportProvider>
      </TrackEventProvider>
    </LocaleProvider>
  </SafeAreaProvider>
);

function Actions({ patient }: { patient: ActionPatient }) {
  const { actions } = usePatientActions(patient);
  return actions.map(({ id, type, label, onPress, options }) => (
    <div key={id}>
      <button type="button" onClick={onPress}>
        {label}
      </button>
      {options && (type === 'phone' || type === 'whatsapp') && (
        <PhoneChoiceSegment kind={type} options={options} action="secondary" />
      )}
    </div>
  ));
}
const show = (patient: ActionPatient) => render(<Actions patient={patient} />, { wrapper: Around });
const press = (name: string) => act(async () => void fireEvent.click(screen.getByText(name)));

it.each<[string, ActionPatient | undefined, number | undefined, string[]]>([
  ['no patient yet', undefined, undefined, []],
  ['no numbers', patientWith(['', ' ']), undefined, ['edit', 'archive']],
  ['an archived patient', patientWith([], '2026-01-01'), undefined, ['edit', 'unarchive']],
  [
    'the same number twice',
    patientWith([MOBILE, ` ${MOBILE}`]),
    undefined,
    ['phone-0', 'phone-1', 'whatsapp-0', 'whatsapp-1', 'edit', 'archive'],
  ],
  [
    'a landline, a mobile and an invalid number',
    patientWith([LANDLINE, MOBILE, '12']),
    undefined,
    ['phone-0 of 3', 'phone-1', 'phone-2', 'whatsapp-0', 'edit', 'archive'],
  ],
  [
    'three numbers, where one action of each type is wanted',
    patientWith([MOBILE, LANDLINE, OTHER_MOBILE]),
    1,
    ['phone-0 of 3', 'whatsapp-0 of 2', 'edit', 'archive'],
  ],
])('offers the right actions for %s', (_case, patient, maxActionsPerType, expected) => {
  const { result } = renderHook(() => usePatientActions(patient, { maxActionsPerType }), { wrapper: Around });
  const found = result.current.actions.map(({ id, options }) => (options ? `${id} of ${options.length}` : id));
  expect(found).toEqual(expected);
});

it('copies a number on devices that cannot call, and confirms only once it is copied', async () => {
  show(patientWith([LANDLINE, MOBILE]));
  let finish: (isCopied: boolean) => void = () => {};
  device.copy.mockReturnValueOnce(new Promise((resolve) => (finish = resolve)));
  await act(async () => void fireEvent.click(screen.getAllByText('نسخ رقم الهاتف')[0] as HTMLElement));
  expect(screen.queryByText('نُسِخ الرقم')).toBeNull();
  await act(async () => finish(true));
  expect(screen.getByText('نُسِخ الرقم')).toBeTruthy();
  await waitFor(() => expect(screen.queryByText('نُسِخ الرقم')).toBeNull());
  expect(track.mock.calls).toEqual([
    ['patient:copied_phone', { patientId: 'rana', phoneCount: 2, pickedFromMenu: false }],
  ]);

  device.copy.mockResolvedValueOnce(false);
  await act(async () => void fireEvent.click(screen.getAllByText('نسخ رقم الهاتف')[0] as HTMLElement));
  expect(screen.queryByText('نُسِخ الرقم')).toBeNull();
  expect(screen.getByText('لم نستطع نسخ الرقم.')).toBeTruthy();
  expect(track).toHaveBeenCalledOnce();
});

it('calls the number chosen in the menu, converted to Latin digits', async () => {
  isMouseDrivenUi$.set(false);
  show(patientWith([MOBILE, '٠١١ ١٢٣']));
  await act(async () => void fireEvent.click(screen.getByTestId('patient-phone-numbers')));
  const numbers = screen.getAllByTestId('patient-phone-number');
  expect(numbers.map((number) => number.textContent?.includes('الأساسي'))).toEqual([true, false]);
  await act(async () => void fireEvent.click(numbers[1] as HTMLElement));
  expect(device.open).toHaveBeenCalledExactlyOnceWith('tel:011 123');
  expect(track).toHaveBeenCalledExactlyOnceWith('patient:called', expect.objectContaining({ pickedFromMenu: true }));

  device.open.mockRejectedValueOnce(new Error('refused'));
  await act(async () => void fireEvent.click(screen.getAllByText('اتصال برقم الهاتف')[0] as HTMLElement));
  expect(screen.getByText('لم نستطع فتح تطبيق الهاتف.')).toBeTruthy();
  expect(track).toHaveBeenCalledOnce();
});

it('asks how to open WhatsApp until a way is chosen, then remembers it', async () => {
  show(patientWith([MOBILE]));
  await press('واتساب');
  const close = await screen.findByRole('button', { name: 'إغلاق' });
  await act(async () => void fireEvent.click(close));
  expect(device.open).not.toHaveBeenCalled();
  expect(whatsappOpenMethodPreference$.peek()).toBeNull();

  await press('واتساب');
  const inBrowser = await screen.findByTestId('whatsapp-method-web');
  await act(async () => void fireEvent.click(inBrowser));
  await press('واتساب');
  const chat = 'https://web.whatsapp.com/send?phone=963933123456';
  expect(device.open.mock.calls).toEqual([[chat], [chat]]);
  expect(track).toHaveBeenCalledTimes(2);
});

it('asks before archiving a patient, but not before unarchiving', async () => {
  const archivedAt = async () =>
    (await opened.db.selectFrom('patient_profiles').select('archived_at').executeTakeFirstOrThrow()).archived_at;
  const { rerender } = show({ ...patientWith([]), first_name: 'رنا', last_name: 'حداد' });
  await press('أرشفة المريض');
  await screen.findByRole('dialog', { name: /رنا حداد/ });
  await press('إلغاء');
  expect(await archivedAt()).toBeNull();
  await press('أرشفة المريض');
  await screen.findByRole('dialog');
  await press('أرشفة');
  await waitFor(async () => expect(await archivedAt()).toBeTruthy());

  rerender(<Actions patient={patientWith([], '2026-01-01')} />);
  await press('إلغاء أرشفة المريض');
  await waitFor(async () => expect(await archivedAt()).toBeNull());
  await waitFor(() =>
    expect(track.mock.calls.map(([event]) => event)).toEqual(['patient:archived', 'patient:unarchived']),
  );
});

it('names what a patient still owes before archiving them', async () => {
  const treatment = { patient_profile_id: 'rana', amount: 100, currency: 'USD' } as const;
  await opened.insert(
    'treatments',
    { ...treatment, id: 'crown' },
    { ...treatment, id: 'paid' },
    { ...treatment, id: 'of another', patient_profile_id: 'omar' },
  );
  const payment = { kind: 'paid_by_patient_to_organization', currency: 'USD', paid_at: '2026-03-01' } as const;
  await opened.insert(
    'transactions',
    { ...payment, id: 'a', treatment_id: 'crown', amount: 30 },
    { ...payment, id: 'b', treatment_id: 'paid', amount: 100 },
  );
  const owner = { memberId: 'huda', can: () => true } as unknown as PermissionChecker;
  render(
    <PermissionCheckerContext value={owner}>
      <Actions patient={patientWith([])} />
    </PermissionCheckerContext>,
    { wrapper: Around },
  );
  await press('أرشفة المريض');
  expect((await screen.findByRole('dialog')).textContent).toContain('ما زال على المريض للعيادة ٧٠');
});

it('shows an error when unarchiving fails', async () => {
  const updateTable = () => {
    throw new Error('disk full');
  };
  device.system = { db: { updateTable } };
  show(patientWith([], '2026-01-01'));
  await press('إلغاء أرشفة المريض');
  expect(await screen.findByText('لم نستطع إلغاء أرشفة المريض.')).toBeTruthy();
  expect(track).not.toHaveBeenCalled();
});
