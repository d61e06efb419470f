/*
 * Drives the whole gate screen through its buttons and fields against a mocked tRPC client, and
 * checks the sentences of describeCheck directly. The mocked server reads its status and domains
 * from two variables, so a test imitates a change on the server by assigning to them before the
 * screen fetches again. Each test starts from the same enforced gate with one blocked domain,
 * spam.example.
 */
import { dropDirectionMarks } from '@quorvelane/domain/arabic';
import type { BlockedDomain, DomainCheckResult, SignupGateStatus } from '@quorvelane/superadmin-db/signUpGate';
import { cleanup, screen, waitFor } from '@testing-library/react';
import { TRPCClientError } from '@trpc/client';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { queryClient } from '#/library/signedIn/queryClient';
import { isMouseDrivenUi$ } from '#/library/theme/scaling';
import { showConsole } from '#test/showConsole';
import { describeCheck } from './gateTexts';
import { SuperadminSignupGate } from './SuperadminSignupGate';

/**
 * Vitest moves vi.mock calls above the imports, so the functions that a mock factory uses have to
 * be hoisted as well.
 */
const server = vi.hoisted(() => ({
  status: vi.fn(),
  listDomains: vi.fn(),
  checkDomain: vi.fn(),
  setMode: vi.fn(),
  blockDomain: vi.fn(),
  unblockDomain: vi.fn(),
}));
vi.mock('#/library/api/trpc', () => {
  // Each procedure gets the same function for query and mutate, so a test can set up and inspect a
  // call without caring which of the two the screen uses.
  const signupGate = Object.fromEntries(
    Object.entries(server).map(([name, call]) => [name, { query: call, mutate: call }]),
  );
  return { trpc: { platform: { signupGate } } };
});
vi.mock('@legendapp/list/react-native', () => import('#test/legendList'));
// Renders just the header's buttons and the content, so the tests can reach the button that adds a
// domain without the real frame around them.
vi.mock('../frame/SuperadminScreen', () => ({
  SuperadminScreen: ({ headerRight, children }: { headerRight: () => ReactNode; children: ReactNode }) => (
    <>
      {headerRight()}
      {children}
    </>
  ),
}));

const READ = { on: 'signup_gate', action: 'read' } as const;
const UPDATE = { on: 'signup_gate', action: 'update' } as const;
const REASON = 'موجة تسجيل آلية';

let status: SignupGateStatus;
let domains: BlockedDomain[];
beforeEach(() => {
  isMouseDrivenUi$.set(true);
  status = {
    mode: 'enforce',
    windowDays: 7,
    attempts: { blocked: 41, wouldBlock: 6, allowed: 218 },
    vendoredDomainCount: 5214,
    overrideCount: 1,
    allowlistedDomainCount: 38,
  };
  domains = [
    { domain: 'spam.example', reason: REASON, addedByName: null, addedByEmail: null, addedAt: '2026-12-22T06:52:00Z' },
  ];
  // Clears the calls and behaviour left by the previous test. Procedures that a test doesn't set
  // up then resolve with undefined, and the two reads get their data below.
  for (const call of Object.values(server)) call.mockReset().mockResolvedValue(undefined);
  // The variable is read on each call rather than captured once, so a later assignment shows up in
  // the next fetch.
  server.status.mockImplementation(async () => status);
  server.listDomains.mockImplementation(async () => ({ data: domains }));
});
afterEach(cleanup);

const open = (...may: (typeof READ | typeof UPDATE)[]) => showConsole(<SuperadminSignupGate />, { may });
const typedIn = (testId: string) => screen.getByTestId<HTMLInputElement>(testId).value;

// The first two rows set two matches at once to pin the precedence: a known provider beats an
// operator's block, which beats the built-in list. The second also leaves the reason null to get
// the fallback phrase.
it.each<[string, Partial<DomainCheckResult>]>([
  [
    '«mail.com» من مزوّدي البريد المعروفين — لا يُرفض ولا يمكن حظره.',
    { allowlistedAncestor: 'mail.com', overrideMatch: 'x.mail.com' },
  ],
  ['محظور بقرار تشغيلي عبر «spam.example» — بلا سبب مسجّل', { overrideMatch: 'spam.example', vendoredMatch: 'example' }],
  ['محظور عبر القائمة المدمجة («spam.example»).', { vendoredMatch: 'spam.example' }],
  ['غير محظور. حسابان مسجّلان على هذا النطاق.', { existingAccounts: 2 }],
])('says of a domain: %s', (sentence, found) => {
  // Each row names only what was found. It is spread last, so it overrides these nulls and the
  // zero accounts.
  const nothing = { allowlistedAncestor: null, overrideMatch: null, overrideReason: null, vendoredMatch: null };
  expect(dropDirectionMarks(describeCheck({ ...nothing, existingAccounts: 0, ...found }, String))).toBe(sentence);
});

it('lets operators who may only read check domains, and change nothing', async () => {
  server.checkDomain.mockRejectedValueOnce(new Error('هذا ليس نطاق بريد كاملًا.'));
  const { user } = open(READ);
  // The row's addedByName and addedByEmail are both null, so it has to say that the person is
  // unknown.
  expect((await screen.findByTestId('blocked-domain-row-spam.example')).textContent).toContain('غير معروف');
  expect(screen.getByTestId('gate-attempt-counts').textContent).toBe('آخر 7 أيام — مرفوض: 41كان سيُرفض: 6مسموح: 218');
  // Comparing the full list of buttons, rather than looking for certain ones, also catches any new
  // button that a reader shouldn't see.
  const buttons = screen.getAllByRole('button').map((button) => button.dataset.testid ?? button.textContent);
  expect(buttons).toEqual(['check-domain-submit']);

  const field = screen.getByTestId('check-domain-input');
  // Two spaces and Enter must not reach the server.
  await user.type(field, '  {Enter}');
  expect(server.checkDomain).not.toHaveBeenCalled();
  // Typing appends to the two spaces already there, so the call with exactly 'com' further down
  // also proves that the input is trimmed.
  await user.type(field, 'com{Enter}');
  expect((await screen.findByTestId('check-domain-result')).textContent).toBe('هذا ليس نطاق بريد كاملًا.');
  expect(server.checkDomain.mock.calls).toEqual([[{ domain: 'com' }]]);
  // What was said of one domain doesn't stay below another.
  await user.type(field, '.sy');
  expect(screen.queryByTestId('check-domain-result')).toBeNull();
});

it('blocks a domain with accounts only after a tick, which another domain never inherits', async () => {
  // Has the shape of a tRPC error whose code is PRECONDITION_FAILED, which the form is expected to
  // turn into a warning with a checkbox instead of a plain failure.
  const existing = new TRPCClientError('على النطاق ٣ حسابات مسجّلة.', {
    result: { error: { data: { code: 'PRECONDITION_FAILED' } } as never },
  });
  server.blockDomain.mockImplementation(async ({ acknowledgeExistingAccounts }) => {
    if (!acknowledgeExistingAccounts) throw existing;
  });
  const { user } = open(READ, UPDATE);
  await user.click(await screen.findByTestId('add-blocked-domain'));
  await user.type(screen.getByTestId('block-domain-input'), 'clinic.example');
  // The reason is still empty, so validation has to stop this submission before any request.
  await user.click(screen.getByTestId('form-submit'));
  await screen.findByText('اكتب سبب الحظر');
  expect(server.blockDomain).not.toHaveBeenCalled();
  await user.type(screen.getByTestId('block-domain-reason'), REASON);
  await user.click(screen.getByTestId('form-submit'));
  expect((await screen.findByTestId('block-domain-warning')).textContent).toBe('على النطاق ٣ حسابات مسجّلة.');

  // Ticks the box but closes the layer without sending. On reopening, the domain and the reason
  // must still be there, while the warning and its tick must be gone.
  await user.click(screen.getByTestId('block-domain-acknowledge'));
  await user.click(screen.getByTestId('layer-close-button'));
  await user.click(screen.getByTestId('add-blocked-domain'));
  await waitFor(() => expect(typedIn('block-domain-input')).toBe('clinic.example'));
  expect(typedIn('block-domain-reason')).toBe(REASON);
  expect(screen.queryByTestId('block-domain-warning')).toBeNull();
  await user.click(screen.getByTestId('form-submit'));
  await screen.findByTestId('block-domain-warning');
  // The second refusal brings the warning back, and its box has to start unticked despite the
  // earlier tick.
  expect(screen.getByTestId('block-domain-acknowledge').getAttribute('aria-checked')).toBe('false');

  await user.click(screen.getByTestId('block-domain-acknowledge'));
  // Set before the submission, so that the fetch which follows a successful block finds the new
  // row.
  domains = [{ ...domains[0], domain: 'clinic.example' } as BlockedDomain];
  await user.click(screen.getByTestId('form-submit'));
  await screen.findByTestId('blocked-domain-row-clinic.example');
  // One entry per request: the first attempt, the one after reopening, and the one after the fresh
  // tick. A true in second place would mean that the abandoned tick had been carried over.
  expect(server.blockDomain.mock.calls.map(([input]) => input.acknowledgeExistingAccounts)).toEqual([
    false,
    false,
    true,
  ]);
});

it('says after a block is lifted that the built-in list still blocks the domain', async () => {
  server.unblockDomain.mockImplementation(async () => {
    // The operator's list is empty by the time the answer arrives, while the answer still names
    // the built-in entry. The test can thus see both the notice and, at its end, the empty list.
    domains = [];
    return { stillBlockedByVendoredList: 'spam.example' };
  });
  const { user } = open(READ, UPDATE);
  await user.click(await screen.findByTestId('blocked-domain-menu-spam.example'));
  await user.click(await screen.findByTestId('unblock-domain-spam.example'));
  await user.type(await screen.findByTestId('unblock-domain-reason'), REASON);
  await user.click(screen.getByTestId('form-submit'));
  const notice = await screen.findByTestId('still-blocked-notice');
  expect(dropDirectionMarks(notice.textContent ?? '')).toContain('«spam.example» ما يزال ضمن القائمة المدمجة');
  // The domain comes from the row whose menu was opened, and the reason is sent as typed.
  expect(server.unblockDomain.mock.calls).toEqual([[{ domain: 'spam.example', reason: REASON }]]);
  await user.click(screen.getByTestId('still-blocked-dismiss'));
  await screen.findByText('لا توجد نطاقات محظورة يدويًا');
});

it('selects the new mode when the form is opened again', async () => {
  // Stores the chosen mode as the server would, so the next status fetch returns it and the badge
  // changes to shadow.
  server.setMode.mockImplementation(async ({ mode }) => {
    status = { ...status, mode };
  });
  const { user } = open(READ, UPDATE);
  await user.click(await screen.findByTestId('change-gate-mode'));
  await user.click(await screen.findByTestId('gate-mode-shadow'));
  await user.type(screen.getByTestId('gate-mode-reason'), REASON);
  await user.click(screen.getByTestId('form-submit'));
  await screen.findByTestId('gate-mode-badge-shadow');
  expect(server.setMode.mock.calls).toEqual([[{ mode: 'shadow', reason: REASON }]]);
  await user.click(screen.getByTestId('change-gate-mode'));
  // Opening the form again must select the mode that was fetched after the save, not the 'enforce'
  // with which the form was first mounted. The selection may arrive a render later, hence the
  // wait.
  await waitFor(() => expect(screen.getByTestId('gate-mode-shadow').getAttribute('aria-checked')).toBe('true'));
  expect(typedIn('gate-mode-reason')).toBe('');
});

it('does not take a list that could not be read for an empty one', async () => {
  // Turns off React Query's retries for keys that begin with this prefix. Otherwise the single
  // rejection below would be followed by an automatic second attempt that succeeds, and the error
  // would not be shown.
  queryClient.setQueryDefaults(['platform', 'signupGate'], { retry: false });
  server.listDomains.mockRejectedValueOnce(new Error('تعذّر الاتصال بالخادم.'));
  const { user } = open(READ);
  // The failure has to appear as such, and pressing retry then gets the normal answer, because the
  // rejection applies to one call.
  await screen.findByText('تعذّر عرض بوّابة التسجيل');
  await user.click(screen.getByText('إعادة المحاولة'));
  await screen.findByTestId('blocked-domain-row-spam.example');
});
