/*
 * Tests the card for the clinic's reminder phone together with the verification layer that it
 * opens. Numbers and the preference live in a test database, while the three server calls are
 * mocks whose answers each test can replace. Most flows open the picker or the verify button, pass
 * through the number or code step, and then check what was sent to the server and what was stored
 * as the preferred number.
 */
import { screen, waitFor, within } from '@testing-library/react';
import { TRPCClientError } from '@trpc/client';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { toasts$ } from '#/components/toast';
import { isOfflineModeForced$ } from '#/library/session/offline';
import { openTestClinic } from '#test/openTestClinic';
import { ReminderPhoneCard } from './ReminderPhoneCard';
import { verifiedHere$ } from './useOrgPhoneNumbers';

/**
 * Hoisted because the mock factory below uses them, and `vi.mock` is moved above the imports.
 */
const { upsert, sendVerificationCode, verify } = vi.hoisted(() => ({
  upsert: vi.fn(),
  sendVerificationCode: vi.fn(),
  verify: vi.fn(),
}));
vi.mock('#/library/api/trpc', () => ({
  trpc: {
    organizationPhoneNumbers: {
      upsert: { mutate: upsert },
      sendVerificationCode: { mutate: sendVerificationCode },
      verify: { mutate: verify },
    },
  },
}));

vi.mock('@legendapp/list/react-native', () => import('#test/legendList'));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  // Drops answers and recorded calls left over from the test before, including unused one-time
  // answers. The defaults must therefore be set after it.
  vi.resetAllMocks();
  upsert.mockResolvedValue({ phoneNumberId: 'new', isVerified: false });
  sendVerificationCode.mockResolvedValue({ retryAfterSeconds: 30 });
  clinic = await openTestClinic();
});
// The offline switch and the list of numbers verified on this device are module state that
// outlives a test; left as they are, they would change what the next one sees.
afterEach(async () => {
  isOfflineModeForced$.set(false);
  verifiedHere$.set([]);
  await clinic.close();
});

/**
 * A null `verified_at` makes a number unverified. The default creation date suits tests in which
 * the order doesn't matter.
 */
const add = (id: string, value: string, verified_at: string | null, created_at = '2026-01-01') =>
  clinic.insert('org_phone_numbers', { id, organization_id: 'clinic', value, verified_at, created_at });
const prefer = (id: string) =>
  clinic.insert('organization_preferences', {
    id: 'preferences',
    organization_id: 'clinic',
    preferred_reminders_message_phone_number_id: id,
  });
/**
 * Undefined while no preferences have been stored, which tests use to check that nothing was
 * chosen too early.
 */
const preferred = async () =>
  (await clinic.db.selectFrom('organization_preferences').selectAll().execute())[0]
    ?.preferred_reminders_message_phone_number_id;
/**
 * Builds an error as the tRPC client would throw it, with the details in `data`, where the
 * application looks for the waiting time and the like.
 */
const refusal = (message: string, details: object) =>
  new TRPCClientError(message, { result: { error: { message, code: -32001, data: details } } as never });

it('lists the verified numbers first, the latest at the top, then those that wait, and stores a choice', async () => {
  // The last digits give the expected order, 1 to 4, while the rows are inserted in another. The
  // number with an empty value has the latest verification date, so it would come first if it
  // weren't left out.
  await add('late', '+963944000004', null, '2026-02-02');
  await add('early', '+963944000003', null, '2026-02-01');
  await add('old', '+963944000002', '2026-01-01');
  await add('empty', '', '2026-05-01');
  await add('new', '+963944000001', '2026-03-01');
  // The preference points to a number that doesn't exist, which must look the same as no choice.
  await prefer('gone');
  const user = await clinic.show(<ReminderPhoneCard />);
  await screen.findByText('لا تذكر الرسائل رقمًا حتى يُختار رقم موثَّق.');
  await user.click(screen.getByTestId('reminder-phone'));
  // The last option is not one of the numbers, so it is cut off.
  const options = (await screen.findAllByRole('option')).slice(0, -1);
  // The pattern finds the last digit in the option's text, whatever follows it: a text ending in
  // 001 gives 1.
  expect(options.map((option) => /\d(?=\D*$)/.exec(option.textContent)?.[0])).toEqual(['1', '2', '3', '4']);
  expect(options.map((option) => within(option).queryAllByTestId('phone-verified-badge').length)).toEqual([1, 1, 0, 0]);
  // The second option is the number with the ID "old".
  await user.click(options[1] as HTMLElement);
  await waitFor(async () => expect(await preferred()).toBe('old'));
});

it('adds a number, sends the code as digits alone, and names the number once it is verified', async () => {
  const user = await clinic.show(<ReminderPhoneCard />);
  await user.click(await screen.findByTestId('reminder-phone'));
  await user.click(await screen.findByText('إضافة رقم...'));
  // Typed in Arabic digits, with spaces and without a country code; the server must still get
  // +963944111222.
  await user.type(await screen.findByTestId('org-phone-input'), '٩٤٤ ١١١ ٢٢٢');
  await user.click(screen.getByTestId('send-org-phone-code'));
  const code = await screen.findByTestId('org-phone-code');
  expect(upsert).toHaveBeenCalledWith({ organizationId: 'clinic', phone: '+963944111222' });
  expect(sendVerificationCode).toHaveBeenCalledWith({ organizationId: 'clinic', phoneNumberId: 'new' });
  await screen.findByText(/يمكن طلب رمز جديد بعد/);

  // Three tries follow. The first is refused with a message meant for people, which is shown as it
  // is; the second fails with an internal error, whose text is replaced by a general one; the
  // third succeeds, because the mock has no more one-time failures.
  verify.mockRejectedValueOnce(refusal('الرمز غير صحيح.', { code: 'BAD_REQUEST', isUserFacing: true }));
  await user.type(code, ' ١٢٣ ٤٥٦');
  await user.click(screen.getByTestId('verify-org-phone'));
  await screen.findByText('الرمز غير صحيح.');
  // A refused code must not make the number the preferred one.
  expect(await preferred()).toBeUndefined();
  verify.mockRejectedValueOnce(refusal('internal_server_error', { code: 'INTERNAL_SERVER_ERROR' }));
  await user.click(screen.getByTestId('verify-org-phone'));
  await screen.findByText('تعذّر توثيق رقم الهاتف.');
  await user.click(screen.getByTestId('verify-org-phone'));
  await waitFor(async () => expect(await preferred()).toBe('new'));
  await clinic.sync();
  // The number's row hasn't been synced yet.
  await within(screen.getByTestId('reminder-phone')).findByTestId('phone-verified-badge');
  // The code was typed once, with spaces and Arabic digits, so this also shows that the field
  // keeps its value after a failure and that each try sends plain digits.
  expect(verify.mock.calls).toEqual(
    Array(3).fill([{ organizationId: 'clinic', phoneNumberId: 'new', code: '123456' }]),
  );
  expect(screen.queryByTestId('org-phone-verification')).toBeNull();
});

it('does not promise that messages name a verified number whose choice could not be stored', async () => {
  // Toasts are kept outside the clinic, so earlier ones are removed before they are counted below.
  toasts$.set([]);
  const user = await clinic.show(<ReminderPhoneCard />);
  await user.click(await screen.findByTestId('reminder-phone'));
  await user.click(await screen.findByText('إضافة رقم...'));
  await user.type(await screen.findByTestId('org-phone-input'), '944111222');
  await user.click(screen.getByTestId('send-org-phone-code'));
  await user.type(await screen.findByTestId('org-phone-code'), '123456');
  // Dropped only now, so that the card works up to this point. The server then verifies the
  // number, but storing it as the preferred one fails.
  await clinic.powersync.execute('DROP VIEW organization_preferences');
  await user.click(screen.getByTestId('verify-org-phone'));
  // The arrays must have the same length, so this also rules out a second toast announcing
  // success.
  await waitFor(() => expect(toasts$.get()).toMatchObject([{ id: 'not-changed', tone: 'error' }]));
});

it('sends a code to an unverified number at once, or says why not', async () => {
  await add('waiting', '+963944111222', null);
  await prefer('waiting');
  const user = await clinic.show(<ReminderPhoneCard />);
  await screen.findByTestId('phone-unverified-note');
  // Refuses the first request only; the second click gets the default answer and reaches the code
  // step.
  sendVerificationCode.mockRejectedValueOnce(refusal('أُرسلت رموز كثيرة.', { retryAfterSeconds: 60 }));
  await user.click(screen.getByTestId('verify-chosen-phone'));
  await screen.findByText('أُرسلت رموز كثيرة.');
  await user.click(screen.getByTestId('verify-chosen-phone'));
  await screen.findByTestId('org-phone-code');
  // The number is stored already, so verifying it must not save it again.
  expect(upsert).not.toHaveBeenCalled();
  await user.click(screen.getByText('تغيير الرقم'));
  const input = await screen.findByTestId<HTMLInputElement>('org-phone-input');
  // The dots accept whichever separator the groups are written with.
  expect(input.value).toMatch(/^\+963.944.111.222$/);
  await user.clear(input);
  // A national number with its leading zero, which has to give way to the country code.
  await user.type(input, '0944 111 333');
  await user.click(screen.getByTestId('send-org-phone-code'));
  await waitFor(() => expect(upsert).toHaveBeenCalledWith({ organizationId: 'clinic', phone: '+963944111333' }));
});

it('verifies nothing without a network', async () => {
  await add('waiting', '+963944111222', null);
  await prefer('waiting');
  isOfflineModeForced$.set(true);
  await clinic.show(<ReminderPhoneCard />);
  expect((await screen.findByTestId('verify-chosen-phone')).getAttribute('aria-disabled')).toBe('true');
  // Choosing among the existing numbers stays possible offline; only adding and verifying need the
  // server.
  expect(screen.getByTestId('reminder-phone').getAttribute('aria-disabled')).toBeNull();
  await screen.findByText('يلزم الاتصال بالإنترنت لإضافة رقم أو توثيقه.');
});

it('lets members only read the number if they may not edit the clinic’s settings', async () => {
  await add('waiting', '+963944111222', null);
  await prefer('waiting');
  clinic.refused.add('organization_settings.edit');
  await clinic.show(<ReminderPhoneCard />);
  await screen.findByTestId('phone-unverified-note');
  // The number and the note that it is unverified stay visible, but it can't be changed, and the
  // button for verifying is missing rather than disabled.
  expect(screen.getByTestId('reminder-phone').getAttribute('aria-disabled')).toBe('true');
  expect(screen.queryByTestId('verify-chosen-phone')).toBeNull();
});
