/*
 * Follows a clinic's phone numbers from being added, through the code that is sent, to being
 * verified, and checks who may do so and how often. Calls go through the API of a clinic's
 * members, while codes and messages are read from the server's outbox and results from its rows.
 * Each test takes fresh numbers from `makeNumber`, because the limit on codes belongs to the
 * number and would otherwise carry over.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { restoreRows } from '../restore/restoreRows.ts';
import { makeDevice } from '../test/makeDevice.ts';
import { startTestServer, type TestMember, type TestServer } from '../test/startTestServer.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());
afterEach(() => {
  vi.useRealTimers();
});

/**
 * Calls add up, since `Date.now()` already gives the moved time. The clock stays moved until
 * `afterEach` resets it.
 */
const pass = (seconds: number) => vi.setSystemTime(Date.now() + seconds * 1000);
/**
 * Turns the outcome of a call into one text to compare: "done", the message if it is meant for
 * users, or else the error code.
 */
const refusal = (call: Promise<unknown>) =>
  call.then(
    () => 'done',
    ({ data, message }) => (data.isUserFacing ? message : data.code),
  );
const WRONG = 'الرمز غير صحيح.';
const OVER = 'انتهت صلاحية الرمز. يلزم طلب رمز جديد.';

let numbers = 0;
/**
 * Counts up, so no number comes twice. The padding keeps the length the same: the first ends in
 * 00001.
 */
const makeNumber = () => `+9639440${String(++numbers).padStart(5, '0')}`;

/** What a member does with the clinic's numbers. */
const phonesOf = ({ api }: TestMember, organizationId: string) => ({
  add: async (phone: string) =>
    (await api.organizationPhoneNumbers.upsert.mutate({ organizationId, phone })).phoneNumberId,
  send: (phoneNumberId: string) =>
    api.organizationPhoneNumbers.sendVerificationCode.mutate({ organizationId, phoneNumberId }),
  verify: (phoneNumberId: string, code: string) =>
    api.organizationPhoneNumbers.verify.mutate({ organizationId, phoneNumberId, code }),
});
const openClinic = async () => {
  const { organizationId, members } = await server.makeClinic({ owner: ['owner'], assistant: ['assistant'] });
  return { organizationId, members, phones: phonesOf(members.owner, organizationId) };
};
/**
 * The outbox holds numbers without the plus sign, so it is cut off before comparing.
 */
const sentTo = (phone: string) => server.services.outbox.list().filter(({ to }) => to === phone.slice(1));
const codeOf = (phone: string) => server.readCode(phone.slice(1));
/**
 * A number without a row counts as not verified, too.
 */
const isVerified = (id: string) => Boolean(server.services.rows.read('org_phone_numbers', id)?.verified_at);

it('adds a number once and verifies it with the code that it got, however that is typed', async () => {
  const { organizationId, phones } = await openClinic();
  const phone = makeNumber();
  const id = await phones.add(` ${phone.slice(0, 4)} ${phone.slice(4)}`);
  // The number was first sent with spaces. Both spellings lead to the same id, so they are brought
  // to one form before they are compared.
  expect(await phones.add(phone)).toBe(id);
  expect(await phones.send(id)).toEqual({ retryAfterSeconds: 30 });
  expect(sentTo(phone)[0]?.text).toContain('«عيادة الاختبار»');
  // Writes the code in Arabic-Indic digits, each digit serving as the index of its counterpart.
  // The spaces come in the next call, so both ways of typing are tried together.
  const code = codeOf(phone).replace(/\d/g, (digit) => '٠١٢٣٤٥٦٧٨٩'[Number(digit)] as string);
  expect(isVerified(id)).toBe(false);
  await phones.verify(id, ` ${code.slice(0, 3)} ${code.slice(3)} `);
  expect(isVerified(id)).toBe(true);
  // Its answer was lost, and the same is sent again.
  await phones.verify(id, code);
  const history = server.services.store.sqlite.prepare('select * from audit_log where organization_id = ?');
  expect(JSON.stringify(history.all(organizationId))).toContain(phone);
  // The history may name the number, but must not reveal the code.
  expect(JSON.stringify(history.all(organizationId))).not.toContain(codeOf(phone));
});

it('takes no code that another clinic asked for, and lets none use up the tries of another', async () => {
  const [one, other] = [await openClinic(), await openClinic()];
  const phone = makeNumber();
  const [own, theirs] = [await one.phones.add(phone), await other.phones.add(phone)];
  await one.phones.send(own);
  const code = codeOf(phone);
  // The code is right, but the other clinic never asked for one, so it is told to request one.
  // Five such tries would use up a code if they were counted against it.
  for (let tries = 0; tries < 5; tries++) expect(await refusal(other.phones.verify(theirs, code))).toBe(OVER);
  expect(await refusal(other.phones.verify(own, code))).toBe('NOT_FOUND');
  await other.phones.send(theirs);
  // Now the other clinic has a code of its own, and the first clinic's is simply wrong for it.
  expect(await refusal(other.phones.verify(theirs, code))).toBe(WRONG);
  // Still works after all the tries of the other clinic, and verifies the number for the first one
  // alone.
  await one.phones.verify(own, code);
  expect([own, theirs].map(isVerified)).toEqual([true, false]);
});

it('counts wrong tries, and says when a new code is needed', async () => {
  const { phones } = await openClinic();
  const phone = makeNumber();
  const id = await phones.add(phone);
  await phones.send(id);
  const code = codeOf(phone);
  // Chosen so that it can never happen to be the real code.
  const wrong = code === '000000' ? '111111' : '000000';
  for (let tries = 0; tries < 4; tries++) expect(await refusal(phones.verify(id, wrong))).toBe(WRONG);
  // The fifth wrong try ends the code, so from here on even the right one is refused until another
  // is sent.
  expect(await refusal(phones.verify(id, wrong))).toBe(OVER);
  expect(await refusal(phones.verify(id, code))).toBe(OVER);
  await phones.send(id);
  await phones.verify(id, codeOf(phone));
  expect(isVerified(id)).toBe(true);
});

it('limits how many codes a number gets, however many clinics ask', async () => {
  const clinics = [await openClinic(), await openClinic()];
  const phone = makeNumber();
  const ids = await Promise.all(clinics.map(({ phones }) => phones.add(phone)));
  // Refusals become texts, so one refused clinic does not keep the other's result from being seen.
  const sendAll = () => Promise.all(clinics.map(({ phones }, index) => refusal(phones.send(ids[index] as string))));
  await sendAll();
  await sendAll();
  // Two rounds, yet two messages: each clinic got one in the first round, and the second came
  // within the 30 seconds of waiting.
  expect(sentTo(phone)).toHaveLength(2);
  // Four rounds of two clinics add 8 messages to the 2 before, which makes the 10 that a number
  // gets.
  for (let times = 0; times < 4; times++) {
    pass(30);
    await sendAll();
  }
  pass(30);
  const tooMany = expect.stringContaining('رموز كثيرة');
  expect(await sendAll()).toEqual([tooMany, tooMany]);
  expect(sentTo(phone)).toHaveLength(10);
  // Five steps of 30 seconds have passed since the first code, so 150 of the 360 seconds are over
  // and 210 are left.
  await expect(clinics[0]?.phones.send(ids[0] as string)).rejects.toMatchObject({
    data: { retryAfterSeconds: 360 - 5 * 30 },
  });
  pass(3600);
  expect(await sendAll()).toEqual(['done', 'done']);
});

it('refuses members without the right, landlines, and clinics that send no messages', async () => {
  const { organizationId, members, phones } = await openClinic();
  const phone = makeNumber();
  const id = await phones.add(phone);
  const assistant = phonesOf(members.assistant, organizationId);
  const calls = [assistant.add(phone), assistant.send(id), assistant.verify(id, '000000')];
  expect(await Promise.all(calls.map(refusal))).toEqual(calls.map(() => 'FORBIDDEN'));
  expect(await refusal(phones.add('+963 11 223 3445'))).toBe('BAD_REQUEST');
  const { rows, store } = server.services;
  const landline = { id: randomUUID(), organization_id: organizationId, value: '+963112233445' };
  // Written directly, because `add` refuses landlines. This shows that sending checks the kind of
  // number again.
  store.transaction(() => rows.write('org_phone_numbers', landline));
  expect(await refusal(phones.send(landline.id))).toContain('رقم هاتف جوّال');
  const clinic = rows.read('organizations', organizationId);
  // `id` was added before the clinic was switched to a simulation, so both adding and sending have
  // to look at the clinic's present state.
  if (clinic) store.transaction(() => rows.write('organizations', { ...clinic, simulation: 'app_review' }));
  const silent = expect.stringContaining('لا تُرسَل');
  expect([await refusal(phones.add(makeNumber())), await refusal(phones.send(id))]).toEqual([silent, silent]);
  expect(sentTo(phone)).toEqual([]);
});

it('lets no device say that a number is verified', async () => {
  const { organizationId, members, phones } = await openClinic();
  const id = await phones.add(makeNumber());
  const { send } = makeDevice(() => server.services, members.owner.userId);
  const verified_at = new Date().toISOString();
  const [another, value] = [randomUUID(), makeNumber()];
  expect(send(['update', 'org_phone_numbers', id, { verified_at }])).toMatchObject([{ code: 'forbidden' }]);
  send(['insert', 'org_phone_numbers', another, { organization_id: organizationId, value, verified_at }]);
  // Restoring old rows is another way in. The `updated_at` far in the future makes the row look
  // newer than the stored one, and still it must not bring `verified_at` with it.
  restoreRows(server.services, members.owner.userId, [
    { table_name: 'org_phone_numbers', id, value: { value, verified_at, updated_at: '2099-01-01' } },
  ]);
  expect([id, another].map(isVerified)).toEqual([false, false]);
});
