/*
 * Renders the set list, the set page and the creation wizard against a mocked API, clipboard and
 * alert, and checks what an operator sees and what is sent. Hooks, query cache and revealed
 * passwords are the real ones, so a test can follow a password from the server's answer to the
 * screen. Every test starts signed in as the same operator with a fresh second factor, and ends
 * signed out. Tests that need another permission, session or answer set it themselves.
 */
import type { AppReviewPreview, AppReviewSet, AppReviewSlot } from '@quorvelane/superadmin-db/appReview';
import { act, cleanup, screen, waitFor, within } from '@testing-library/react';
import { router } from 'expo-router';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { session$ } from '#/library/session/state';
import { showConsole } from '#test/showConsole';
import { AppReviewSetList } from './AppReviewSetList';
import { AppReviewSetPage } from './AppReviewSetPage';
import { APP_REVIEW_COPY } from './appReviewTexts';
import { CreateAppReviewSetWizard } from './CreateAppReviewSetWizard';
import { revealPasswords } from './revealedPasswords';

/**
 * Created with vi.hoisted because vi.mock is moved above the imports, and its factories could not
 * use ordinary constants of this module.
 */
const server = vi.hoisted(() => ({
  list: vi.fn(),
  get: vi.fn(),
  preview: vi.fn(),
  createSet: vi.fn(),
  rotatePassword: vi.fn(),
  revoke: vi.fn(),
}));
/**
 * Resolves to true like a successful copy. The parameter is there for its type, so that the
 * recorded calls can be read as text.
 */
const device = vi.hoisted(() => ({ copy: vi.fn(async (_: string) => true) }));
vi.mock('#/library/api/trpc', () => ({
  trpc: {
    platform: {
      appReview: {
        list: { query: server.list },
        get: { query: server.get },
        preview: { query: server.preview },
        createSet: { mutate: server.createSet },
        rotatePassword: { mutate: server.rotatePassword },
        revoke: { mutate: server.revoke },
      },
    },
  },
}));
vi.mock('#/device/clipboard', () => ({ copyToClipboard: device.copy }));
// Presses the last button of an alert at once, which counts as confirming. A test that rotates a
// password therefore needs no step for the dialog.
vi.mock('#/device/alert', () => ({
  showAlert: (_title: string, _text: string, buttons: { onPress?: () => void }[]) => buttons.at(-1)?.onPress?.(),
}));
// Replaces only the route parameter, with the id that setOf gives a set. The real router stays, as
// the wizard test spies on it.
vi.mock('expo-router', async (original) => ({
  ...(await original<object>()),
  useLocalSearchParams: () => ({ setId: 'set' }),
}));

const copy = APP_REVIEW_COPY.set;
/**
 * What an operator needs to read sets, create them and change passwords. Deleting a set is not
 * included.
 */
const MANAGE = [
  { on: 'demo_accounts', action: 'read' },
  { on: 'demo_accounts', action: 'create' },
] as const;
const ALL = [...MANAGE, { on: 'organizations', action: 'delete' }] as const;

/**
 * The email carries the slot number, so a test can tell from copied notes which slot they belong
 * to.
 */
const slotOf = (slot: number): AppReviewSlot => ({
  slot,
  organizations: [],
  personas: [
    {
      key: 'owner',
      name: 'سارة',
      email: `owner-${slot}@x.test`,
      shows: 'Runs it',
      memberships: [],
      exists: true,
      lastSignInAt: null,
    },
  ],
});
/**
 * A finished set by default. Its slots are listed as 2, 1, so code that takes a position in the
 * list for a slot number fails.
 */
const setOf = (more: Partial<AppReviewSet> = {}): AppReviewSet => ({
  id: 'set',
  tag: 'ios-4-2-k7',
  label: 'الإصدار ٤٫٢',
  store: 'ios',
  status: 'succeeded',
  stale: false,
  revokedAt: null,
  error: null,
  progress: null,
  markets: ['ae'],
  createdAt: '2026-12-22T06:05:00Z',
  requestedBy: null,
  seed: 'q8v2m1',
  anchorDate: '2025-01-31',
  specVersion: 3,
  slotCount: 2,
  slots: [slotOf(2), slotOf(1)],
  ...more,
});

/** Signs in, or out with null. Without a fresh second factor, some actions ask for it again. */
const signIn = (id: string | null, { hasFreshFactor = true } = {}) => {
  // The time of the second factor is in seconds, as usual in a token, while Date.now() gives
  // milliseconds. An empty list means that there was no recent one.
  const amr = hasFreshFactor ? [{ method: 'mfa/phone', timestamp: Math.floor(Date.now() / 1000) }] : [];
  // Has the three parts of a JWT, but only the middle one, with the claims, is filled in.
  const access_token = `.${btoa(JSON.stringify({ aal: 'aal2', amr }))}.`;
  session$.set(id ? ({ access_token, user: { id } } as never) : null);
};

beforeEach(() => {
  signIn('operator');
  // Resets calls and answers of every mock, then makes each return a promise again, since code
  // that awaits or chains a call would fail on a bare undefined.
  for (const call of Object.values(server)) call.mockReset().mockResolvedValue(undefined);
  server.get.mockResolvedValue(setOf());
  device.copy.mockClear();
});
// Signing out keeps the session, and passwords revealed to it, from reaching the next test. The
// real clock comes back because the wizard test replaces Date.
afterEach(() => {
  cleanup();
  signIn(null);
  vi.useRealTimers();
});

type State = Pick<Partial<AppReviewSet>, 'status' | 'stale' | 'revokedAt' | 'error'>;
const REVOKED = '2026-12-23T06:05:00Z';
// Each row gives a state, the alert it causes, the one main text that may be visible, and the
// entries of the menu. The status alone doesn't decide: a failed set with revokedAt is an
// incomplete deletion, not an incomplete creation, and a running one that is stale can be deleted
// while a normal one cannot. A succeeded set that was revoked shows neither an alert nor a main
// text, but keeps both entries.
it.each<[State, alert: string | null, body: string | null, entries: string[]]>([
  [{ status: 'running' }, null, copy.generating, []],
  [{ status: 'cleaning_up', revokedAt: REVOKED }, null, copy.cleaningUpTitle, []],
  [{ status: 'succeeded' }, null, copy.slot('1'), ['notes', 'revoke']],
  [{ status: 'succeeded', revokedAt: REVOKED }, null, null, ['notes', 'revoke']],
  [
    { status: 'failed', error: 'قرص ممتلئ' },
    `${copy.failedTitle}. ${copy.failedSubtitle} (قرص ممتلئ)`,
    null,
    ['revoke'],
  ],
  [
    { status: 'failed', revokedAt: REVOKED },
    `${copy.cleanupIncompleteTitle}. ${copy.cleanupIncompleteSubtitle}`,
    null,
    ['revoke'],
  ],
  [{ status: 'cleaned', revokedAt: REVOKED }, null, copy.revokedTitle, []],
  [{ status: 'running', stale: true }, `${copy.staleTitle}. ${copy.staleSubtitle}`, null, ['revoke']],
])('shows the state of a set, and the actions that it allows: %j', async (state, alert, body, entries) => {
  server.get.mockResolvedValue(setOf(state));
  // With all permissions, an entry that doesn't appear is missing because of the state and not
  // because of the operator.
  const { user } = showConsole(<AppReviewSetPage />, { may: ALL });
  await screen.findByTestId('app-review-overview');
  // A missing alert becomes null, so the rows that expect none are checked as strictly as the
  // others.
  expect(screen.queryByTestId('app-review-set-alert')?.textContent ?? null).toBe(alert);
  const bodies = [copy.generating, copy.cleaningUpTitle, copy.slot('1'), copy.revokedTitle];
  // Filters all main texts down to those on the screen, which proves that the expected one is
  // there and that no other is.
  expect(bodies.filter((text) => screen.queryByText(text))).toEqual(body ? [body] : []);
  // A set that allows no action has no menu at all. The entries can only be seen after it is
  // opened.
  const menu = screen.queryByTestId('app-review-set-menu');
  if (menu) await user.click(menu);
  expect(screen.queryAllByTestId(/^app-review-menu-/).map(({ dataset }) => dataset.testid)).toEqual(
    entries.map((entry) => `app-review-menu-${entry}`),
  );
});

it('lists sets with their last sign-in, and offers to create the first one', async () => {
  // Gives all accounts of one slot the same time of last sign-in.
  const signedInAt = (slot: number, lastSignInAt: string) => ({
    ...slotOf(slot),
    personas: slotOf(slot).personas.map((persona) => ({ ...persona, lastSignInAt })),
  });
  // Covers three kinds of rows: a set with sign-ins in two of three slots, one that nobody used,
  // and one that is still being made.
  server.list.mockResolvedValue([
    setOf({
      tag: 'used',
      slots: [signedInAt(1, '2026-12-24T09:00:00Z'), signedInAt(2, '2026-12-23T09:00:00Z'), slotOf(3)],
    }),
    setOf({ id: 'b', tag: 'unused', markets: [] }),
    setOf({ id: 'c', tag: 'made', status: 'running' }),
  ]);
  const list = <AppReviewSetList canCreate openCreate={() => {}} refresh={{ refreshControl: undefined }} />;
  showConsole(list);
  const row = async (tag: string) => (await screen.findByTestId(`app-review-set-row-${tag}`)).textContent;
  // The latest sign-in of any slot counts, so this is the 24th from slot 1 and not the 23rd from
  // slot 2.
  expect(await row('used')).toMatch(/الإمارات · آخر دخول: .*24/);
  // A set without markets goes straight from the number of slots to the sign-in, and the end of
  // the pattern shows that nothing follows.
  expect(await row('unused')).toMatch(/النسخ: 2 · لا دخول بعد$/);
  // While a set is being made, its row ends with the markets: nobody can have signed in yet, so
  // nothing is said about it.
  expect(await row('made')).toMatch(/الإمارات$/);
  cleanup();
  server.list.mockResolvedValue([]);
  showConsole(list);
  await screen.findByRole('button', { name: APP_REVIEW_COPY.list.add });
});

it('gives each slot its own password, in whatever order the server lists them', async () => {
  const { user } = showConsole(<AppReviewSetPage />, { may: MANAGE });
  await screen.findByTestId('app-review-slot-1');
  // Wrapped in act because the passwords change outside of React and the page has to draw them
  // before the next step.
  act(() => revealPasswords('set', { 2: 'second', 1: 'first' }));
  await user.click(screen.getByTestId('app-review-set-menu'));
  // MANAGE lacks the permission to delete organizations, so the menu opens without that entry.
  expect(screen.queryByTestId('app-review-menu-revoke')).toBeNull();
  await user.click(screen.getByTestId('app-review-menu-notes'));
  await user.click(screen.getByTestId('app-review-copy-notes-1'));
  expect(device.copy.mock.calls.map(([notes]) => notes.split('\n').slice(1, 3))).toEqual([
    ['Email: owner-2@x.test', 'Password: second'],
    ['Email: owner-1@x.test', 'Password: first'],
  ]);
});

const shownPasswords = () => screen.queryAllByTestId(/^app-review-password-/).map(({ textContent }) => textContent);

it('replaces a password, names accounts that kept the old one, and shows none to the next user', async () => {
  // Agrees to any step-up, so that only the server's answer decides the outcome.
  const stepUp = vi.fn(async () => true);
  const { user } = showConsole(<AppReviewSetPage />, { may: MANAGE, stepUp });
  await screen.findByTestId('app-review-slot-1');
  act(() => revealPasswords('set', { 1: 'first', 2: 'second' }));
  // Two accounts kept the old password and none is missing, so exactly one warning is expected.
  server.rotatePassword.mockResolvedValue({ password: 'newer', failed: ['a@x.test', 'b@x.test'], missing: [] });
  await user.click(screen.getByTestId('app-review-rotate-1'));
  const outcome = await screen.findByTestId('app-review-rotate-outcome-1');
  expect(outcome.textContent).toBe(copy.rotatePartial('a@x.test، b@x.test'));
  // Only slot 1 changes. The password of slot 2 must survive, so a new one is merged with those
  // already revealed.
  expect(shownPasswords()).toEqual(['newer', 'second']);

  // Holds back the second answer until the test calls this, to leave time for a change of user.
  // The empty function is only there until the promise replaces it.
  let answer = (_: object) => {};
  server.rotatePassword.mockReturnValue(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  await user.click(screen.getByTestId('app-review-rotate-2'));
  // Waits until the request is on its way. Changing the user earlier would test something else, as
  // the hook notes who asks just before it calls the server.
  await waitFor(() => expect(server.rotatePassword).toHaveBeenCalledTimes(2));
  // The passwords must vanish as soon as the user changes, without waiting for the request.
  act(() => signIn('somebody else'));
  expect(shownPasswords()).toEqual([]);
  // The answer now arrives for an operator who is gone, and must be dropped rather than shown to
  // the next one.
  await act(async () => answer({ password: 'late', failed: [], missing: [] }));
  expect(shownPasswords()).toEqual([]);
});

it('changes no password without the second factor', async () => {
  // Both halves are needed: an old second factor, so that the action asks for it, and a step-up
  // that is refused.
  signIn('operator', { hasFreshFactor: false });
  const { user } = showConsole(<AppReviewSetPage />, { may: MANAGE, stepUp: async () => false });
  await user.click(await screen.findByTestId('app-review-rotate-2'));
  const outcome = await screen.findByTestId('app-review-rotate-outcome-2');
  within(outcome).getByText(copy.rotateStepUpFailed);
  // The message alone would not be enough, as the server might already have changed the password.
  expect(server.rotatePassword).not.toHaveBeenCalled();
});

/**
 * The seed tells one preview from another. The clinic has no patients, which has a wording of its
 * own.
 */
const previewOf = (seed: string): AppReviewPreview => ({
  totals: { patients: 40, appointments: 90 },
  organizations: [
    {
      key: 'A',
      name: 'عيادة المرسى',
      city: 'دبي',
      market: 'ae',
      patientCount: 0,
      locale: 'ar-AE',
      currency: 'AED',
      timezone: 'Asia/Dubai',
    },
  ],
  personas: [],
  seed,
  anchorDate: '2026-12-28',
});

it('creates a set only as the preview showed it', async () => {
  // Only Date is replaced. Timers stay real, as waiting for elements depends on them.
  vi.useFakeTimers({ toFake: ['Date'] });
  const push = vi.spyOn(router, 'push');
  const onClose = vi.fn();
  const { user } = showConsole(<CreateAppReviewSetWizard isOpen onOpen={() => {}} onClose={onClose} />, {
    may: MANAGE,
  });
  /** Presses a button a second after the last one, as otherwise it would be ignored as a double tap. */
  const press = async (testID: string) => {
    vi.setSystemTime(Date.now() + 1000);
    await user.click(await screen.findByTestId(testID));
  };
  await user.type(await screen.findByTestId('app-review-label'), 'الإصدار ٤٫٢');
  // Two presses lead through the scope and data steps. The preview isn't requested until the
  // review step, which the next press opens.
  for (const _ of ['scope', 'data']) await press('wizard-next');
  expect(server.preview).not.toHaveBeenCalled();
  server.preview.mockResolvedValue(previewOf('first'));
  await press('wizard-next');
  within(await screen.findByTestId('app-review-preview-clinic-A')).getByText(/بلا مرضى/);

  // Keeps the second preview pending, so that the form can be submitted before it arrives.
  let answer = (_: AppReviewPreview) => {};
  server.preview.mockReturnValue(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  // Goes back and switches one market off. That changes the input, so the first preview no longer
  // describes the set.
  await press('wizard-step-scope');
  await press('app-review-market-eg');
  for (const _ of ['data', 'review']) await press('wizard-next');
  await screen.findByTestId('app-review-preview');
  // Submitting now must explain that the preview is pending, and must not fall back on the first
  // one.
  await press('form-submit');
  await screen.findByText(APP_REVIEW_COPY.wizard.previewPending);
  expect(server.createSet).not.toHaveBeenCalled();

  await act(async () => answer(previewOf('second')));
  server.createSet.mockResolvedValue({ setId: 'set', slots: [{ slot: 1, password: 'Marsa' }] });
  await press('form-submit');
  await waitFor(() => expect(push).toHaveBeenCalledWith('/settings/superadmin/app-review/set'));
  // The seed and date were never typed in: they come from the second preview, so the server builds
  // the same data that was shown. The market eg is gone, and the three slots are the form's
  // default.
  expect(server.createSet.mock.calls).toEqual([
    [
      {
        label: 'الإصدار ٤٫٢',
        store: 'ios',
        slotCount: 3,
        markets: ['ae', 'sa'],
        seed: 'second',
        anchorDate: '2026-12-28',
      },
    ],
  ]);
  expect(onClose).toHaveBeenCalledOnce();
  cleanup();
  // Opens the page of the new set, where the password from the creation's answer must still be
  // available.
  showConsole(<AppReviewSetPage />, { may: MANAGE });
  await screen.findByTestId('app-review-revealed');
  expect(shownPasswords()).toEqual(['Marsa']);
});
