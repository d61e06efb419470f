/*
 * Tests the backups screen with a test clinic, whose database holds the backup records, and a
 * mocked server, which holds the settings. The settings start afresh before each test, and the
 * mocked saveSettings merges what it is sent into them, so a later query returns what was saved.
 * Most tests open the whole screen and work it through its test IDs. One group mounts only
 * useManualBackup in a small component, to choose what refetch answers.
 */
import { act, cleanup, fireEvent, screen, waitFor, within } from '@testing-library/react';
import { TRPCClientError } from '@trpc/client';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Button, ButtonText } from '#/components/Button';
import { RequestTimeoutError } from '#/library/session/deadlines';
import { isOfflineModeForced$ } from '#/library/session/offline';
import { StepUpDismissedError } from '#/library/session/stepUp';
import { openTestClinic } from '#test/openTestClinic';
import { BackupsScreen } from './BackupsScreen';
import { useManualBackup } from './useManualBackup';

vi.mock('@legendapp/list/react-native', () => import('#test/legendList'));
/**
 * Made with vi.hoisted because vi.mock is moved above the imports: its factory would otherwise
 * read this constant before it has a value.
 */
const server = vi.hoisted(() => ({
  settings: vi.fn(),
  saveSettings: vi.fn(),
  run: vi.fn(),
  download: vi.fn(),
  getConnectUrl: vi.fn(),
  disconnect: vi.fn(),
}));
vi.mock('#/library/api/trpc', () => ({
  trpc: {
    scheduledExport: {
      settings: { query: server.settings },
      getConnectUrl: { query: server.getConnectUrl },
      saveSettings: { mutate: server.saveSettings },
      run: { mutate: server.run },
      download: { mutate: server.download },
      disconnect: { mutate: server.disconnect },
    },
  },
}));
const openHere = vi.hoisted(() => vi.fn());
vi.mock('#/device/links', () => ({ links: { openHere } }));

const DRIVE = { address: 'yasmin@example.com', connectedBy: 'رنا', needsConsent: false };
/**
 * What the server holds now. A test replaces it before show() to choose the first answer, or
 * afterwards to play a change made by somebody else.
 */
let settings: object;
let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  // The reset also removes the implementations, so those below are set again for each test. A call
  // without one returns undefined.
  for (const call of [...Object.values(server), openHere]) call.mockReset();
  settings = {
    interval: 'one_day',
    destination: 'google_drive',
    retention: { policy: 'count', count: 10, days: 30 },
    drive: DRIVE,
    isCopying: false,
  };
  // Reads the variable at each call, so a refetch gets the settings as they were last changed.
  server.settings.mockImplementation(async () => settings);
  // The merge is shallow: a retention that is sent replaces the old one as a whole, so one without
  // days would lose them here.
  server.saveSettings.mockImplementation(async ({ organizationId: _, ...saved }) => {
    settings = { ...settings, ...saved };
  });
  clinic = await openTestClinic();
  Object.assign(clinic.currentStatus, { connected: true });
});
afterEach(async () => {
  // This state belongs to a module and outlives a test, so the next one would otherwise start
  // offline.
  isOfflineModeForced$.set(false);
  await clinic.close();
});

const show = () => clinic.show(<BackupsScreen />);
/**
 * A row as the device's database holds it, with 1 or 0 for a flag and text for the time. Unless
 * given says otherwise, it is a successful manual backup of this clinic that can still be
 * downloaded.
 */
const record = (id: string, given: object = {}) => ({
  id,
  organization_id: 'clinic',
  status: 'succeeded',
  destination_type: 'supabase_storage',
  download_available: 1,
  trigger_type: 'manual',
  table_count: 28,
  total_rows: 41_207,
  created_at: '2026-03-02T09:00:00.000Z',
  ...given,
});

it('shows the result of each backup and what to do about it, and offers the available ones for download', async () => {
  const drive = { destination_type: 'google_drive', download_available: 0 };
  // All rows but failedBefore share one time, so it is the only failure with a newer success after
  // it. The row of the other organization must not get through the query.
  await clinic.insert(
    'backup_records',
    record('here'),
    record('expired', { download_available: 0 }),
    record('drive', drive),
    record('failed', { status: 'failed' }),
    record('failedDrive', { ...drive, status: 'failed' }),
    record('failedBefore', { status: 'failed', created_at: '2026-03-01T09:00:00.000Z' }),
    record('elsewhere', { organization_id: 'other' }),
  );
  server.download.mockResolvedValue({ url: 'https://copies.test/here' });
  const user = await show();
  const tellOf = async (id: string) => {
    const row = within(await screen.findByTestId(`backup-record-${id}`));
    return {
      outcome: row.queryByText('نجحت') ? 'made' : row.queryByText('فشلت') && 'failed',
      isCounted: row.queryByText('28 جدولًا، 41,207 سجلات') !== null,
      isExpired: row.queryByText('منتهية') !== null,
      isOffered: row.queryByText('تحميل') !== null,
      toDo: row.queryByText(/أنشئ نسخة|فلا يلزم شيء/)?.textContent,
    };
  };
  const none = { isCounted: false, isExpired: false, isOffered: false };
  expect(await tellOf('here')).toEqual({ ...none, outcome: 'made', isCounted: true, isOffered: true });
  expect(await tellOf('expired')).toEqual({ ...none, outcome: 'made', isCounted: true, isExpired: true });
  expect(await tellOf('drive')).toEqual({ ...none, outcome: 'made', isCounted: true });
  expect(await tellOf('failed')).toEqual({ ...none, outcome: 'failed', toDo: 'أنشئ نسخة جديدة الآن' });
  const toDo = 'تأكّد من ربط Google Drive، ثم أنشئ نسخة جديدة';
  expect(await tellOf('failedDrive')).toEqual({ ...none, outcome: 'failed', toDo });
  const nothing = 'أُنشئت بعدها نسخة أحدث، فلا يلزم شيء';
  expect(await tellOf('failedBefore')).toEqual({ ...none, outcome: 'failed', toDo: nothing });
  expect(screen.queryByTestId('backup-record-elsewhere')).toBeNull();

  await user.click(screen.getByTestId('backup-record-download-here'));
  await waitFor(() => expect(openHere).toHaveBeenCalledWith('https://copies.test/here'));
  expect(server.download).toHaveBeenCalledWith({ organizationId: 'clinic', backupId: 'here' });
});

it('starts no second download while the server prepares the first', async () => {
  await clinic.insert('backup_records', record('here'));
  let answer = (_: { url: string }) => {};
  // A promise runs its executor at once, so answer is the resolver from here on, and the test
  // decides when the server replies.
  server.download.mockReturnValue(new Promise((resolve) => (answer = resolve)));
  const user = await show();
  await user.click(await screen.findByTestId('backup-record-download-here'));
  // Has to come before the answer: the first request is still pending, which is the state under
  // test.
  fireEvent.click(screen.getByTestId('backup-record-download-here'));
  answer({ url: 'https://copies.test/here' });
  await waitFor(() => expect(openHere).toHaveBeenCalledOnce());
  expect(server.download).toHaveBeenCalledOnce();
});

it('saves a number on blur, and never a zero', async () => {
  const user = await show();
  const field = (await screen.findByTestId('backup-count')) as HTMLInputElement;
  // Clearing makes the draft 0, shown as an empty field. The blur saves nothing and drops the
  // draft, so the saved 10 is back.
  await user.clear(field);
  fireEvent.blur(field);
  expect(field.value).toBe('10');
  await user.clear(field);
  // NumberInput turns these digits into 20 before parsing them.
  await user.type(field, '٢٠');
  expect(server.saveSettings).not.toHaveBeenCalled();
  fireEvent.blur(field);
  await waitFor(() => expect(server.saveSettings).toHaveBeenCalledOnce());
  expect(server.saveSettings.mock.calls[0]?.[0].retention).toEqual({ policy: 'count', count: 20, days: 30 });
  // The first text parses to -3 and the second to NaN. Neither is at least 0, so the change is
  // ignored and the field keeps 20.
  for (const text of ['-3', 'abc']) fireEvent.change(field, { target: { value: text } });
  expect(field.value).toBe('20');
});

it('also saves a number whose field is left by leaving the page', async () => {
  const user = await show();
  const field = await screen.findByTestId('backup-count');
  await user.clear(field);
  await user.type(field, '20');
  // Unmounts the page without a blur, so the 20 can only be saved by the cleanup in SavedNumber.
  cleanup();
  await waitFor(() => expect(settings).toMatchObject({ retention: { policy: 'count', count: 20 } }));
  expect(server.saveSettings).toHaveBeenCalledOnce();
});

it('replaces only what was chosen here, not what a colleague has changed since', async () => {
  const user = await show();
  const field = await screen.findByTestId('backup-count');
  // Changed after the page was loaded, which still knows one_day. Only the retention is sent, so
  // one_week stays; a request with the whole schedule would put one_day back.
  settings = { ...settings, interval: 'one_week' };
  await user.clear(field);
  await user.type(field, '20');
  fireEvent.blur(field);
  await waitFor(() => expect(settings).toMatchObject({ interval: 'one_week', retention: { count: 20 } }));
});

/**
 * TRPCClientError.from keeps the given error as its cause, which is where hasTimedOut looks for
 * it.
 */
const timedOut = () => TRPCClientError.from(new RequestTimeoutError('request', 90_000));
// Each row has the server's answer and the title of the alert it leads to, or null where no alert
// may appear.
it.each([
  ['a copy to download', async () => ({ success: true, downloadUrl: 'https://copies.test/new' }), 'نجاح'],
  ['one whose answer takes too long', () => Promise.reject(timedOut()), 'ما زالت النسخة قيد الإعداد'],
  ['a failure', () => Promise.reject(new Error('disk')), 'خطأ'],
  ['nothing when the user gave up', () => Promise.reject(new StepUpDismissedError()), null],
])('tells of %s', async (_, answer, title) => {
  server.run.mockImplementation(answer);
  const user = await show();
  await screen.findByTestId('drive-address');
  await user.click(screen.getByTestId('backup-download'));
  if (title) await screen.findAllByText(title);
  // The row goes once the request has ended and the refetched settings, with isCopying false, have
  // replaced the mark set by markCopying.
  await waitFor(() => expect(screen.queryByTestId('backup-running')).toBeNull());
  if (!title) expect(screen.queryByRole('alertdialog')).toBeNull();
  if (title === 'نجاح') {
    await user.click(screen.getByRole('button', { name: 'تحميل' }));
    expect(openHere).toHaveBeenCalledWith('https://copies.test/new');
  } else if (title) await user.click(screen.getByRole('button', { name: 'حسنًا' }));
});

/**
 * Only the two members that the hook reads are given, hence the cast to never.
 */
function Backup({ refetch }: { refetch: () => Promise<object> }) {
  const { runManualBackup } = useManualBackup({ markCopying: () => {}, refetch } as never);
  return (
    <Button testID="run" onPress={() => void runManualBackup('download')}>
      <ButtonText>نسخة</ButtonText>
    </Button>
  );
}

// The request gets no answer in either case, so refetch decides. In the second, isCopying is true
// but isSuccess is false: the value is left from before, and the backup counts as failed.
it.each([
  ['as being made if the server says so', { isSuccess: true, data: { isCopying: true } }, 'ما زالت النسخة قيد الإعداد'],
  ['as failed while the server is away', { isSuccess: false, data: { isCopying: true } }, 'خطأ'],
])('tells of a backup without an answer %s', async (_, answer, title) => {
  server.run.mockRejectedValue(TRPCClientError.from(new TypeError('Failed to fetch')));
  const user = await clinic.show(<Backup refetch={async () => answer} />);
  await user.click(screen.getByTestId('run'));
  await screen.findAllByText(title);
  await user.click(screen.getByRole('button', { name: 'حسنًا' }));
});

it('starts no second backup while one is being made, also after a reload', async () => {
  // In a newly opened page running is null, so only this flag from the server can keep the buttons
  // disabled.
  settings = { ...settings, isCopying: true };
  await show();
  await screen.findByTestId('backup-running');
  for (const button of ['backup-download', 'backup-drive']) fireEvent.click(screen.getByTestId(button));
  expect(server.run).not.toHaveBeenCalled();
});

it('asks to reconnect a Drive that no longer accepts backups, and returns to this page', async () => {
  settings = { ...settings, drive: { ...DRIVE, needsConsent: true } };
  server.getConnectUrl.mockResolvedValue({ url: 'https://google.test' });
  const user = await show();
  await user.click(await screen.findByTestId('drive-reconnect'));
  await waitFor(() => expect(openHere).toHaveBeenCalledWith('https://google.test'));
  // The host comes from the environment and may be any; the path has to lead back to this page.
  expect(server.getConnectUrl.mock.calls[0]?.[0].redirectUrl).toMatch(/^https?:\/\/[^/]+\/settings\/backups$/);
});

it('shows the backups without a network, and says what is unavailable', async () => {
  await clinic.insert('backup_records', record('here'));
  // Set before the page opens, so the row below can only come from the device's database.
  isOfflineModeForced$.set(true);
  await show();
  await screen.findByTestId('backups-offline');
  await screen.findByTestId('backup-record-here');
  // The asynchronous act lets the work started by the press go on before the check that nothing
  // was requested.
  await act(async () => screen.getByTestId('backup-record-download-here').click());
  expect(server.download).not.toHaveBeenCalled();
});
