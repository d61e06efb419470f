/*
 * Renders the four layers for banning and unbanning with the server's mutations replaced, and
 * drives them as an operator would. The tests follow one decision from the typed note to the
 * request, then the two ways it can fail: an unfinished second factor and a refusal by the server.
 * All share the same mocks, which are reset before each test.
 */
import { cleanup, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { showConsole } from '#test/showConsole';
import { BanOrganizationFormLayer } from './BanOrganizationFormLayer';
import { BanUserFormLayer } from './BanUserFormLayer';
import { UnbanOrganizationFormLayer } from './UnbanOrganizationFormLayer';
import { UnbanUserFormLayer } from './UnbanUserFormLayer';

/**
 * Hoisted, because `vi.mock` is moved above the imports and its factory needs these functions by
 * then.
 */
const server = vi.hoisted(() => ({ banUser: vi.fn(), unbanUser: vi.fn(), banClinic: vi.fn(), unbanClinic: vi.fn() }));
vi.mock('#/library/api/trpc', () => ({
  trpc: {
    platform: {
      users: { ban: { mutate: server.banUser }, unban: { mutate: server.unbanUser } },
      organizations: { ban: { mutate: server.banClinic }, unban: { mutate: server.unbanClinic } },
    },
  },
}));

const onClose = vi.fn();
const opened = { isOpen: true, onClose };
const user = { userId: 'sami', userLabel: 'سامر', ...opened };
const clinic = { organizationId: 'clinic', organizationName: 'عيادة الأمل', ...opened };

beforeEach(() => {
  // The reset drops earlier calls, which the exact counts below rely on, and any rejection set by
  // a previous test. Afterwards each mutation succeeds unless a test says otherwise.
  for (const call of [onClose, ...Object.values(server)]) call.mockReset().mockResolvedValue(undefined);
});
afterEach(cleanup);

/**
 * Has spaces and a line break at its ends and another break in the middle: trimming must remove
 * the outer ones and keep the inner one.
 */
const NOTE = ' بلاغ من المحاسب\nوآخر من المالك \n';
const note = NOTE.trim();

// No reason is selected in these cases, so a ban carries the default `terms_violation`. The unban
// rows expect no reason at all, and would fail if the form's default slipped into the request.
it.each([
  ['ban a user', <BanUserFormLayer key="" {...user} />, server.banUser, { userId: 'sami', reason: 'terms_violation' }],
  ['unban a user', <UnbanUserFormLayer key="" {...user} />, server.unbanUser, { userId: 'sami' }],
  [
    'ban a clinic',
    <BanOrganizationFormLayer key="" {...clinic} />,
    server.banClinic,
    { organizationId: 'clinic', reason: 'terms_violation' },
  ],
  [
    'unban a clinic',
    <UnbanOrganizationFormLayer key="" {...clinic} />,
    server.unbanClinic,
    { organizationId: 'clinic' },
  ],
])('sends a decision with a trimmed note, and closes: %s', async (_, layer, call, sent) => {
  const { user: operator } = showConsole(layer);
  // Submits with an empty note first, which validation must stop.
  await operator.click(await screen.findByTestId('form-submit'));
  await screen.findByText('اكتب السبب بكلمات قليلة.');
  await operator.type(screen.getByRole('textbox'), NOTE);
  await operator.click(screen.getByTestId('form-submit'));
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  // Compares the whole list of calls, so it also proves that the first, empty submission sent
  // nothing.
  expect(call.mock.calls).toEqual([[{ ...sent, note }]]);
});

it('sends nothing without the second factor, and keeps what was entered', async () => {
  const stepUp = vi.fn(async () => false);
  const { user: operator } = showConsole(<BanOrganizationFormLayer {...clinic} />, { stepUp });
  // The test id has hyphens where the value has underscores: `payment_fraud` becomes
  // `payment-fraud` in `banReasonOptions`.
  await operator.click(await screen.findByTestId('ban-org-reason-payment-fraud'));
  await operator.type(screen.getByTestId('ban-org-note'), NOTE);
  await operator.click(screen.getByTestId('form-submit'));
  await screen.findByText('لم يكتمل تأكيد الهوية، ولم يُنفَّذ الإجراء.');
  expect(stepUp).toHaveBeenCalledExactlyOnceWith({ reason: 'لحظر عيادة' });
  expect(server.banClinic).not.toHaveBeenCalled();
  expect(onClose).not.toHaveBeenCalled();

  // Submits again without choosing or typing anything, so the request below can only hold what
  // survived the first attempt.
  stepUp.mockResolvedValue(true);
  await operator.click(screen.getByTestId('form-submit'));
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  expect(server.banClinic).toHaveBeenCalledWith({ organizationId: 'clinic', reason: 'payment_fraud', note });
});

// A message written for users is shown as it is, while a bare code such as `account_locked` gives
// way to the layer's own `failure` text.
it.each([
  ['لا يمكنك حظر حسابك.', 'لا يمكنك حظر حسابك.'],
  ['account_locked', 'تعذّر حظر الحساب'],
])('stays open and tells why the server refused: %s', async (message, shown) => {
  server.banUser.mockRejectedValue(new Error(message));
  const { user: operator } = showConsole(<BanUserFormLayer {...user} />);
  await operator.type(await screen.findByRole('textbox'), NOTE);
  await operator.click(screen.getByTestId('form-submit'));
  await screen.findByText(shown);
  expect(onClose).not.toHaveBeenCalled();
});
