/*
 * Drives the whole signup review screen as an operator would, from the queue through the card to a
 * decision, against a fake server. The fakes answer from two variables that are rebuilt before
 * each test, so a test changes what the next fetch returns by changing them. Query client and
 * hooks are the real ones, which lets the tests check that a change leads to a refetch. Connection
 * state is global and is restored after each test.
 */
import { dropDirectionMarks } from '@quorvelane/domain/arabic';
import type { SignupReviewCard, SignupReviewRow } from '@quorvelane/superadmin-db/signUpReviews';
import { onlineManager } from '@tanstack/react-query';
import { cleanup, screen, waitFor } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { queryClient } from '#/library/signedIn/queryClient';
import { showConsole } from '#test/showConsole';
import { signalLabel } from './reviewTexts';
import { SuperadminSignupReviews } from './SuperadminSignupReviews';

/**
 * Vitest moves `vi.mock` calls above the imports, so the fakes they use must be created through
 * `vi.hoisted` to exist by then.
 */
const server = vi.hoisted(() => ({
  list: vi.fn(),
  get: vi.fn(),
  revealPatientSample: vi.fn(),
  rescore: vi.fn(),
  clear: vi.fn(),
  ban: vi.fn(),
}));
vi.mock('#/library/api/trpc', () => {
  // Each fake stands behind both `query` and `mutate`, so one map serves the reads and the
  // changes.
  const signupReviews = Object.fromEntries(
    Object.entries(server).map(([name, call]) => [name, { query: call, mutate: call }]),
  );
  return { trpc: { platform: { signupReviews, users: {}, organizations: {} } } };
});
vi.mock('@legendapp/list/react-native', () => import('#test/legendList'));
// Renders the children only, so the `allowed` and `permission` props have no effect in these
// tests.
vi.mock('../frame/SuperadminScreen', () => ({
  SuperadminScreen: ({ children }: { children: ReactNode }) => children,
}));

const READ = { on: 'signup_reviews', action: 'read' } as const;
const DECIDE = { on: 'signup_reviews', action: 'decide' } as const;

/**
 * By default the account has no clinic name, so it is shown by its address.
 */
const row = (userId: string, more: Partial<SignupReviewRow> = {}): SignupReviewRow => ({
  id: `review-${userId}`,
  userId,
  email: `${userId}@example.com`,
  organizationName: null,
  band: 'high',
  headline: null,
  ...more,
});
/**
 * The two dates lie 30 minutes apart, which fits the label of trigger `t1`. The siblings cover
 * both fallbacks of a name: blanks lead to the address, and nulls to the text that the caller
 * gives.
 */
const card = (userId: string, more: Partial<SignupReviewCard> = {}): SignupReviewCard => ({
  ...row(userId),
  status: 'pending',
  phone: null,
  signedUpAt: new Date('2026-12-22T06:52:00Z'),
  scoredAt: new Date('2026-12-22T07:22:00Z'),
  trigger: 't1',
  gateDecision: 'allowed',
  signals: [
    { id: 'ip_velocity', logOdds: 1.2, evidence: '5 حسابات خلال 10 دقائق', detail: { sampleWithheld: true } },
    { id: 'phone_verified', logOdds: -0.4, evidence: 'رقم سوري' },
  ],
  siblings: [
    { userId: 'sister', organizationName: '  ', email: 'sister@example.com' },
    { userId: 'nameless', organizationName: null, email: null },
  ],
  ...more,
});

let pending: SignupReviewRow[];
let cards: Record<string, SignupReviewCard>;
beforeEach(() => {
  // The second account has neither a usable name nor an address, so its row must show the fallback
  // text.
  pending = [row('bot', { organizationName: 'asdkjh clinic' }), row('rana', { organizationName: '   ', email: null })];
  cards = { bot: card('bot'), rana: card('rana', { signals: [], siblings: [] }) };
  // Drops recorded calls and unused one-time answers, which would otherwise leak into the next
  // test.
  for (const call of Object.values(server)) call.mockReset();
  // Reads `pending` at the time of the call, so a later assignment shows up in the next refetch.
  server.list.mockImplementation(async ({ status }) => ({ data: status === 'pending' ? pending : [] }));
  server.get.mockImplementation(async ({ userId }) => cards[userId]);
});
afterEach(() => {
  cleanup();
  // Without this, a test that went offline would leave the queries of the next one paused.
  onlineManager.setOnline(true);
});

const open = (options: Parameters<typeof showConsole>[1] = { may: [READ, DECIDE] }) =>
  showConsole(<SuperadminSignupReviews />, options);
/**
 * Removes the invisible direction marks that `isolate` adds, which would break exact comparisons.
 */
const textOf = (element: Element | null) => dropDirectionMarks(element?.textContent ?? '');
const rowOf = (userId: string) => screen.findByTestId(`signup-review-row-${userId}`);

it('bans the reviewed account alone, and its siblings only where they are ticked', async () => {
  // The first attempt fails the identity check, and so the server must not be called at all.
  const stepUp = vi.fn(async () => false);
  const { user } = open({ may: [READ, DECIDE], stepUp });
  await user.click(await rowOf('bot'));
  expect(textOf(await screen.findByTestId('sibling-sister'))).toBe('• sister@example.com');
  expect(textOf(screen.getByTestId('sibling-nameless'))).toBe('• nameless');
  await user.click(screen.getByTestId('review-ban'));
  const consequences = await screen.findByTestId('ban-review-consequences');
  expect(textOf(consequences)).toMatch(/^سيفقد/);
  await user.click(screen.getByTestId('form-submit'));
  await screen.findByText('لم يكتمل تأكيد الهوية، ولم يُنفَّذ الإجراء.');
  expect(stepUp).toHaveBeenCalledExactlyOnceWith({ reason: 'لحظر حساب من قائمة المراجعة' });
  expect(server.ban).not.toHaveBeenCalled();

  stepUp.mockResolvedValue(true);
  // No account banned and one refused: `demandAny` throws, and the refusal's text appears in the
  // layer, which stays open for the next attempt.
  server.ban.mockResolvedValueOnce({ banned: [], failed: [{ userId: 'bot', message: 'لا يمكن حظر مشرف المنصّة.' }] });
  await user.click(screen.getByTestId('form-submit'));
  await screen.findByText('لا يمكن حظر مشرف المنصّة.');
  expect(server.ban.mock.lastCall).toEqual([{ userIds: ['bot'], reason: 'automation_or_bot', note: '' }]);

  // With one sibling ticked the count is 1 + 1 = 2, and the warning now begins with it.
  await user.click(screen.getByTestId('ban-sibling-sister'));
  expect(textOf(consequences)).toMatch(/^سيُحظر 2 حسابًا\. سيفقد/);
  // A partial success: one ban held and one was refused, so the decision counts as made and the
  // card closes. The row vanishes only because the list is fetched again after the ban.
  server.ban.mockImplementation(async () => {
    pending = pending.slice(1);
    return { banned: ['bot'], failed: [{ userId: 'sister', message: 'محظور من قبل.' }] };
  });
  await user.click(screen.getByTestId('form-submit'));
  await waitFor(() => expect(screen.queryByTestId('signup-review-row-bot')).toBeNull());
  expect(server.ban.mock.lastCall?.[0].userIds).toEqual(['bot', 'sister']);
  expect(screen.queryByTestId('signup-review-card')).toBeNull();
});

it('clears the reviewed account alone, also without a note', async () => {
  server.clear.mockResolvedValue({ cleared: ['bot'], failed: [] });
  const { user } = open();
  await user.click(await rowOf('bot'));
  await user.click(await screen.findByTestId('review-clear'));
  await user.click(await screen.findByTestId('form-submit'));
  await waitFor(() => expect(screen.queryByTestId('signup-review-card')).toBeNull());
  // An empty note is still sent as a string, and the siblings in the fixture aren't included.
  expect(server.clear.mock.calls).toEqual([[{ userIds: ['bot'], note: '' }]]);
});

it('shows the names of patients after a press, and on no other card', async () => {
  server.revealPatientSample.mockRejectedValueOnce(new Error('تعذّر الاتصال بالخادم.'));
  const { user } = open();
  await user.click(await rowOf('bot'));
  await user.click(await screen.findByTestId('reveal-patient-sample'));
  await screen.findByText('تعذّر الاتصال بالخادم.');
  // Two equal names must give two lines, which is why the section doesn't use names as keys.
  server.revealPatientSample.mockResolvedValue({ sample: ['قثصض', 'قثصض'] });
  await user.click(screen.getByTestId('reveal-patient-sample'));
  expect(await screen.findAllByText(/قثصض/)).toHaveLength(2);
  screen.getByText('سُجِّل اطّلاعك على هذه الأسماء في سجلّ المنصّة.');

  await user.click(screen.getByTestId('layer-close-button'));
  let answer = (_: SignupReviewCard) => {};
  // Holds back the next card, so that the loading phase can be examined. The promise's executor
  // runs at once, so `answer` is already the resolver when it is called below.
  server.get.mockReturnValue(
    new Promise<SignupReviewCard>((resolve) => {
      answer = resolve;
    }),
  );
  const rana = await rowOf('rana');
  expect(textOf(rana)).toContain('حساب بلا بريد');
  await user.click(rana);
  await screen.findByTestId('loading-state');
  // While the second card loads, nothing of the first may remain on screen.
  expect(screen.queryByTestId('signal-ip_velocity')).toBeNull();
  answer(card('rana', { signals: [] }));
  await screen.findByText('البريد الإلكتروني');
  expect(screen.queryByText(/قثصض/)).toBeNull();
});

it('shows the result of a new scoring', async () => {
  // Resolves to nothing, so the new trigger's label can only come from the card being fetched
  // again.
  server.rescore.mockImplementation(async () => {
    cards.bot = card('bot', { band: 'low', trigger: 'manual' });
  });
  const { user } = open();
  await user.click(await rowOf('bot'));
  await user.click(await screen.findByTestId('rescore-signup-review'));
  await screen.findByText(/إعادة تقييم يدوية/);
});

// The two conditions for the decision buttons, each failing alone: the permission is missing, or
// the review is no longer pending.
it.each([
  ['an operator who may only read', [READ], 'pending'],
  ['what has been decided', [READ, DECIDE], 'cleared'],
] as const)('offers no decision for %s', async (_, may, status) => {
  cards.bot = card('bot', { status });
  const { user } = open({ may });
  await user.click(await rowOf('bot'));
  // Waits for the card's content first; before that the buttons would be absent in any case.
  await screen.findByTestId('signal-phone_verified');
  expect(screen.queryByTestId('review-ban')).toBeNull();
  expect(screen.queryByTestId('review-clear')).toBeNull();
});

it('says that a list or a card could not be loaded', async () => {
  // Matches every key that starts with this prefix. With the default retries, the error states
  // would appear only after several delayed attempts.
  queryClient.setQueryDefaults(['platform', 'signupReviews'], { retry: false });
  // Fails once only, so the retry button gets the normal answer from `beforeEach`.
  server.list.mockRejectedValueOnce(new Error('تعذّر الاتصال بالخادم.'));
  server.get.mockRejectedValue(new Error('NOT_FOUND'));
  const { user } = open();
  await screen.findByText('تعذّر عرض الحسابات');
  await user.click(screen.getByText('إعادة المحاولة'));
  await user.click(await rowOf('bot'));
  await screen.findByText('ربما بتّ في هذه المراجعة زميلٌ قبل قليل');
  await user.click(screen.getByTestId('layer-close-button'));
  await user.click(screen.getByTestId('signup-review-tab-banned'));
  await screen.findByText('لا توجد قرارات سابقة');

  await user.click(screen.getByTestId('signup-review-tab-pending'));
  await rowOf('bot');
  // The cleared tab hasn't been opened yet, so it has no cached answer and its fetch is paused.
  onlineManager.setOnline(false);
  // The pending accounts must not show as cleared ones, which can't be loaded now.
  await user.click(screen.getByTestId('signup-review-tab-cleared'));
  await screen.findByText('لا يوجد اتصال');
  expect(screen.queryByTestId('signup-review-row-bot')).toBeNull();
});

it('shows the key of a signal without a label', () => {
  // `toString` is inherited by every plain object, so a lookup without the own-key check would
  // return a function in place of the key.
  expect([signalLabel('zero_content'), signalLabel('toString')]).toEqual(['لا يوجد أي محتوى', 'toString']);
});
