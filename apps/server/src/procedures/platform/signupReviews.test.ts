/*
 * Runs the review of doubtful sign-ups against one test server, from scoring to decision.
 * `openAccounts` creates accounts and clinics directly through the server's services and has them
 * scored at once; the tests then act as the operator over the API and check the list, the card,
 * the clinic's ban and the history. Server, operator and address counter are shared and nothing is
 * reset in between, so each test opens accounts of its own and looks for them by id instead of
 * counting rows.
 */
import { randomUUID } from 'node:crypto';
import { DAY_MS } from '@quorvelane/domain/durations';
import type { ReviewStatus } from '@quorvelane/superadmin-db/signUpReviews';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { deleteAccount } from '../../auth/deletion/deleteAccount.ts';
import { openClinic } from '../../onboarding/openClinic.ts';
import { platformHistoryOf } from '../../operators/platformHistory.ts';
import { reviewsOf } from '../../signUps/reviews.ts';
import { scoreDue } from '../../signUps/scoreAccounts.ts';
import { signUpsOf } from '../../signUps/signUps.ts';
import { makeOperator } from '../../test/makeOperator.ts';
import { startTestServer, type TestPerson, type TestServer } from '../../test/startTestServer.ts';

let server: TestServer;
let operator: TestPerson;
beforeAll(async () => {
  server = await startTestServer();
  operator = await makeOperator(server);
});
afterAll(() => server.stop());

/**
 * Written as first names of the first clinic's patients. The test of the patient sample relies on
 * them twice: 'qwezxc' must not appear in the card, and the revealed sample must hold these eight
 * and no others.
 */
const NAMES = ['asdkjh', 'qwezxc', 'vbnmgf', 'zxmcnv', 'hgfdkj', 'wrtplk', 'bvcxmn', 'jhgfds'];
const PREFERENCES = {
  primaryHexColor: null,
  numberingSystem: 'latn',
  currencyDisplayPreference: 'standard',
  hourCycle: 'h12',
  toothNumberingSystem: 'iso_3950',
} as const;
const reviews = () => operator.api.platform.signupReviews;
/**
 * Its controller is not kept, so this signal never aborts.
 */
const signal = new AbortController().signal;

let addresses = 0;
/** Opens accounts by a program, which the next look finds; only the first has patients, and comes to the list. */
const openAccounts = async (count = 1) => {
  const { accounts, rows, store } = server.services;
  const address = `198.51.100.${++addresses}`;
  const opened = Array.from({ length: count }, (_, index) => {
    const email = `${randomUUID()}@quickpost.test`;
    const { id: userId } = accounts.addAccount({ email, confirmed: true }, { address });
    const name = index === 0 ? 'asdkjh clinic' : `عيادة ${addresses}-${index}`;
    const organizationId = openClinic(server.services, userId, { name, country: 'SY', preferences: PREFERENCES });
    store.transaction(() => {
      const times = { created_at: new Date().toISOString(), updated_at: new Date().toISOString() };
      for (const first_name of index === 0 ? NAMES : [])
        rows.write('patient_profiles', { id: randomUUID(), organization_id: organizationId, first_name, ...times });
    });
    return { userId, organizationId };
  });
  // The test asks for the scoring itself, so the accounts it gets back have already been looked
  // at.
  await scoreDue(server.services, new Date(), signal);
  // Tells the compiler that the first account exists, which holds for a count of 1 or more. The
  // further ones stay possibly undefined, hence the `?.` and casts in the tests below.
  return opened as [(typeof opened)[0], ...typeof opened];
};

const isListed = async ({ userId }: { userId: string }, status: ReviewStatus) =>
  (await reviews().list.query({ status })).data.some((row) => row.userId === userId);
/**
 * A missing row and an empty `banned_at` both count as not closed.
 */
const isClosed = ({ organizationId }: { organizationId: string }) =>
  Boolean(server.services.rows.read('organizations', organizationId)?.banned_at);
const ban = (...accounts: { userId: string }[]) =>
  reviews().ban.mutate({ userIds: accounts.map(({ userId }) => userId), reason: 'automation_or_bot', note: '' });
const clear = (...accounts: { userId: string }[]) =>
  reviews().clear.mutate({ userIds: accounts.map(({ userId }) => userId), note: '' });

it('scores an account as soon as it has its clinic', async () => {
  const [account] = await openAccounts();
  const card = await reviews().get.query({ userId: account.userId });
  // Opened alone on its address, so it has no siblings.
  expect(card).toMatchObject({ status: 'pending', trigger: 't1b', organizationName: 'asdkjh clinic', siblings: [] });
  expect(card.gateDecision).toBe('allowed');
});

it('never lists an account again that was cleared', async () => {
  const [account] = await openAccounts();
  expect(await clear(account)).toEqual({ cleared: [account.userId], failed: [] });
  expect(await isListed(account, 'cleared')).toBe(true);
  // Both ways to a new score are tried: by hand here, then by the regular look as if three days
  // had passed.
  await reviews().rescore.mutate({ userId: account.userId });
  await scoreDue(server.services, new Date(Date.now() + 3 * DAY_MS), signal);
  expect(await isListed(account, 'pending')).toBe(false);
  // Clearing changes the status and leaves the band: the account still scores high, yet stays off
  // the pending list.
  expect(await reviews().get.query({ userId: account.userId })).toMatchObject({ status: 'cleared', band: 'high' });
  // A colleague who still has the card open.
  expect(await ban(account)).toMatchObject({ banned: [], failed: [{ message: expect.stringContaining('ليس سبام') }] });
  expect(isClosed(account)).toBe(false);
});

it('bans an account with its clinic, and only those of its siblings that are named', async () => {
  const [account, named, spared] = await openAccounts(3);
  const { siblings } = await reviews().get.query({ userId: account.userId });
  // Sorted on both sides, since the order of siblings is not promised. The account itself is not
  // among them.
  expect(siblings.map(({ userId }) => userId).sort()).toEqual([named?.userId, spared?.userId].sort());
  // Made without `openAccounts` and never on the list, so banning this person must fail.
  const honest = await server.makePerson();

  // Four accounts in one request: two are banned and two refused, each with its own message. A
  // refusal does not undo the bans beside it.
  const answer = await ban(account, named as typeof account, honest, operator);
  expect(answer.banned).toEqual([account.userId, named?.userId]);
  expect(answer.failed).toEqual([
    { userId: honest.userId, message: 'هذا الحساب ليس قيد المراجعة.' },
    { userId: operator.userId, message: 'لا يمكن لأحد أن يحظر حسابه الشخصي.' },
  ]);
  // The third account was a sibling too, but nobody named it, so its clinic stays open.
  expect([account, named, spared].map((one) => isClosed(one as typeof account))).toEqual([true, true, false]);
  expect(await isListed(account, 'banned')).toBe(true);
  expect(await clear(account)).toMatchObject({ cleared: [], failed: [{ userId: account.userId }] });
});

it('updates the list when an account is banned or unbanned elsewhere', async () => {
  const [account] = await openAccounts();
  const { userId } = account;
  const note = 'بلاغ من زميل';
  // This goes through the users' procedures and not through the review, and the review has to
  // follow. The unban below moves the account to 'cleared' and not back to 'pending'.
  await operator.api.platform.users.ban.mutate({ userId, reason: 'other', note });
  expect([await isListed(account, 'pending'), await isListed(account, 'banned')]).toEqual([false, true]);
  await operator.api.platform.users.unban.mutate({ userId, note });
  expect([await isListed(account, 'pending'), await isListed(account, 'cleared')]).toEqual([false, true]);
});

it('names patients only on request, and notes who asked', async () => {
  const [account] = await openAccounts();
  const { userId } = account;
  const card = await reviews().get.query({ userId });
  expect(card.signals.some(({ detail }) => detail?.sampleWithheld)).toBe(true);
  // Searches the whole card as text, so a name would be found in whichever field it stood.
  expect(JSON.stringify(card)).not.toContain('qwezxc');
  const { sample } = await reviews().revealPatientSample.mutate({ userId });
  expect([...sample].sort()).toEqual([...NAMES].sort());
  const history = () => platformHistoryOf(server.services.store).about(userId);
  const told = { actor_id: operator.userId, action: 'signupReviews.revealPatientSample' };
  // An array here must match in length as well, so this also proves that fetching the card left no
  // entry.
  expect(history()).toMatchObject([told]);

  await clear(account);
  // Once the review is decided, the names cannot be had any more, and the refused request throws
  // before it notes anything.
  await expect(reviews().revealPatientSample.mutate({ userId })).rejects.toMatchObject({ data: { code: 'NOT_FOUND' } });
  expect((await reviews().get.query({ userId })).signals.some(({ detail }) => detail)).toBe(false);
  expect(history()).toHaveLength(2);
});

it('knows nothing of accounts that were never doubtful, or are deleted', async () => {
  // The second account has neither patients nor an odd clinic name. It was scored as well, so a
  // review is stored for it, but with status null, and the API answers as if there were none.
  const [account, honest] = await openAccounts(2);
  const find = (userId = '') => reviews().get.query({ userId });
  expect(reviewsOf(server.services.store).find(honest?.userId ?? '')).toMatchObject({ status: null });
  await expect(find(honest?.userId)).rejects.toMatchObject({ data: { code: 'NOT_FOUND' } });
  // Deletion takes the card, the place on the list and the stored sign-up with it.
  await deleteAccount(server.services, account.userId, signal);
  await expect(find(account.userId)).rejects.toMatchObject({ data: { code: 'NOT_FOUND' } });
  expect(await isListed(account, 'pending')).toBe(false);
  expect(signUpsOf(server.services.store).find(account.userId)).toBeUndefined();
});
