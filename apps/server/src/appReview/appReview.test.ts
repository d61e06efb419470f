/*
 * Takes one review set through its life on a running test server: preview, creation, a reviewer's
 * work, account deletion, password rotation and revocation. The tests share the server, the
 * operator and the set made by the first one, and each builds on rows and passwords left by those
 * before it, so they must run in the order written. Current state is read through the operator's
 * API or straight from the server's store.
 */
import { randomUUID } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { mobilePhoneSchema } from '@quorvelane/phone/mobilePhoneSchema';
import type { CreatedAppReviewSet } from '@quorvelane/superadmin-db/appReview';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { deleteAccount } from '../auth/deletion/deleteAccount.ts';
import { passkeysOf } from '../auth/passkeys/passkeys.ts';
import { factorsOf } from '../auth/secondFactors/factors.ts';
import { setMemberDisabled } from '../team/setMemberDisabled.ts';
import { makeDevice } from '../test/makeDevice.ts';
import { makeOperator } from '../test/makeOperator.ts';
import {
  makeApiClient,
  makeAuthClient,
  startTestServer,
  type TestPerson,
  type TestServer,
} from '../test/startTestServer.ts';

/**
 * One slot only, so the totals of a preview, which describe a single slot, can be compared with
 * whole tables, and slot 2 is a number the set doesn't have.
 */
const SAUDI = { label: 'الإصدار 7.1', store: 'ios', slotCount: 1, markets: ['sa' as const] } as const;
const REASON = 'انتهت المراجعة';

let server: TestServer;
let operator: TestPerson;
beforeAll(async () => {
  server = await startTestServer();
  operator = await makeOperator(server);
});
afterAll(() => server.stop());

const review = () => operator.api.platform.appReview;
/**
 * Asks again while the expectation throws, for up to a minute. A job that ends in another status
 * therefore shows up as a timeout here.
 */
const untilStatus = (setId: string, status: string) =>
  vi.waitFor(async () => expect((await review().get.query({ setId })).status).toBe(status), { timeout: 60_000 });
const count = (table: string) =>
  server.services.store.sqlite.prepare<[], number>(`select count(*) from ${table}`).pluck().get() ?? 0;
const signIn = (email: string, password: string) => makeAuthClient(server.url).signInWithPassword({ email, password });

/**
 * Assigned by the first test. It is the only source of the passwords in plain text, since the
 * server stores just their hashes.
 */
let made: CreatedAppReviewSet;
/**
 * Asks the server anew on each call, so that later tests see renamed, deleted or restored
 * accounts. The destructuring relies on the order of the personas in the plan: owner, doctor,
 * assistant.
 */
const readSlot = async () => {
  const [slot] = (await review().get.query({ setId: made.setId })).slots;
  const [owner, doctor, assistant] = slot?.personas ?? [];
  if (!slot || !owner || !doctor || !assistant) throw new Error('No slot');
  return { ...slot, owner, doctor, assistant };
};

it('makes what the preview promised, once, though the server was ended in the middle', async () => {
  const story = { seed: 'spring', anchorDate: new Date().toISOString().slice(0, 10) };
  // The preview gets the same market, seed and date as the set below. With another seed or date
  // the totals would not be comparable.
  const { totals } = await review().preview.query({ markets: ['sa'], ...story });
  made = await review().createSet.mutate({ ...SAUDI, markets: ['sa'], ...story });
  // Polls every 5 ms to catch the job shortly after its first patients are written, while most of
  // the work is still ahead.
  await vi.waitFor(() => expect(count('patient_profiles')).toBeGreaterThan(0), { interval: 5 });
  await server.restart();
  // Shows that the restart really interrupted the job. Without this, the equal totals below would
  // say nothing about picking up the work again.
  expect(count('patient_profiles')).toBeLessThan(totals.patients);
  await untilStatus(made.setId, 'succeeded');
  expect(totals.patients).toBeGreaterThan(100);
  // Exact equality covers both mistakes a second start could make: rows written twice and rows
  // left out.
  expect({ patients: count('patient_profiles'), appointments: count('patient_appointments') }).toEqual(totals);
});

it('lets a reviewer work at once in a clinic of the country, from which nothing is sent', async () => {
  const { owner, organizations } = await readSlot();
  const password = made.slots[0]?.password ?? '';
  const { data } = await signIn(owner.email, password);
  expect(data.user?.user_metadata.terms_accepted_at).toBeTruthy();

  const { rows, store } = server.services;
  const userId = data.user?.id ?? '';
  // SQLite has no boolean type, so the flag is compared with 1.
  expect(rows.find('user_preferences', { user_id: userId })[0]?.onboarding_completed).toBe(1);
  // The first clinic is the large one with patients; for a single market the second is empty.
  const [clinic] = organizations;
  expect(rows.read('organizations', clinic?.id ?? '')).toMatchObject({
    country: 'SA',
    timezone: 'Asia/Riyadh',
    simulation: 'app_review',
  });
  const patient = { organization_id: clinic?.id, first_name: 'هند' };
  const device = makeDevice(() => server.services, userId);
  expect(device.send(['insert', 'patient_profiles', randomUUID(), patient])).toEqual([]);

  // The generator converts amounts for the clinic's country, so a second currency in the result
  // would mean that some rows were left unconverted. The table is passed to expect as the message,
  // to tell which one failed.
  for (const table of ['transactions', 'treatments', 'treatment_type_organization_customizations'])
    expect(store.sqlite.prepare(`select distinct currency from ${table}`).pluck().all(), table).toEqual(['SAR']);
  const phones = rows.find('patient_phone_numbers', {}).map(({ value }) => value ?? '');
  const mobiles = phones.filter((phone) => mobilePhoneSchema.safeParse(phone).success);
  expect(phones.filter((phone) => !phone.startsWith('+966'))).toEqual([]);
  // Not all numbers need to be mobile ones: with 100 numbers, at least 81 must pass the schema.
  expect(mobiles.length).toBeGreaterThan(phones.length * 0.8);
  // The comparison is one of text, which puts ISO timestamps in UTC in order of time.
  const now = new Date().toISOString();
  expect(rows.find('transactions', {}).filter(({ created_at }) => String(created_at) > now)).toEqual([]);

  // Recent writes may still be in SQLite's write-ahead log and not in the main file, so both are
  // searched for the plain password.
  for (const file of ['quorvelane.db', 'quorvelane.db-wal'])
    expect(readFileSync(join(server.dataDir, file)).includes(password)).toBe(false);
});

it('lets a reviewer delete the account without a code, and the next one in again with a new password', async () => {
  const { owner, doctor, organizations } = await readSlot();
  const auth = makeAuthClient(server.url);
  const { data } = await auth.signInWithPassword({ email: owner.email, password: made.slots[0]?.password ?? '' });
  const userId = data.user?.id ?? '';
  const api = makeApiClient(server.url, auth);
  const { organizationId } = await api.organization.create.mutate({
    name: 'عيادة المراجِع',
    country: 'SA',
    preferences: {
      primaryHexColor: null,
      numberingSystem: 'arab',
      currencyDisplayPreference: 'standard',
      hourCycle: 'follow_device',
      toothNumberingSystem: 'iso_3950',
    },
  });
  const { accounts, rows, store } = server.services;
  expect(rows.read('organizations', organizationId)?.simulation).toBe('app_review');

  // From here on the reviewer leaves behind what would keep the next one out: a phone number, a
  // verified second factor, a passkey, a disabled colleague and a scheduled deletion.
  accounts.setContact(userId, { phone: '966551234567' });
  const factor = { account_id: userId, type: 'totp', friendly_name: null, phone: null, secret: 'ABC' } as const;
  factorsOf(store).markVerified(factorsOf(store).enroll(factor));
  passkeysOf(store).add(userId, { credentialId: 'key', publicKey: {}, signCount: 0 });
  const doctorId = accounts.findAccount({ email: doctor.email })?.id ?? '';
  // Counts only memberships that aren't disabled. The doctor belongs to the large clinic alone, so
  // the count goes from 1 to 0 and, after the rotation, back to 1.
  const worksAt = () => rows.find('user_organization_associations', { user_id: doctorId, disabled_at: null }).length;
  const [work] = rows.find('user_organization_associations', { user_id: doctorId });
  if (work) setMemberDisabled(server.services, { userId }, work, true);
  expect(worksAt()).toBe(0);
  const lockOf = () => rows.read('organizations', organizations[0]?.id ?? '')?.deletion_scheduled_for;
  // No code is passed, although the account has had a verified second factor since the lines
  // above.
  await api.account.requestDeletion.mutate();
  expect(await api.account.deletionStatus.query()).toMatchObject({ state: 'scheduled', daysRemaining: 30 });
  expect(lockOf()).toBeTruthy();

  const { password } = await review().rotatePassword.mutate({ setId: made.setId, slot: 1 });
  // Keeps the shared set usable: the next test signs in with this password as its old one.
  for (const slot of made.slots) slot.password = password;
  expect((await signIn(owner.email, password)).data.user).toMatchObject({ phone: '', factors: [] });
  expect(passkeysOf(store).list(userId)).toEqual([]);
  expect([lockOf(), worksAt()]).toEqual([null, 1]);
  // Somebody else has come to own the reviewer's clinic: it goes with the set all the same.
  const guest = { user_id: randomUUID(), organization_id: organizationId, roles: '["owner"]' };
  store.transaction(() => rows.write('user_organization_associations', { id: randomUUID(), ...guest }));
});

it('gives a slot a new password, and tells whose account is gone', async () => {
  const { owner, assistant } = await readSlot();
  const old = made.slots[0]?.password ?? '';
  const { data } = await signIn(owner.email, old);
  const { accounts } = server.services;
  const assistantId = accounts.findAccount({ email: assistant.email })?.id ?? '';
  // Deletes the account outright, unlike the scheduled deletion before. The rotation must then
  // list its address as missing, not as failed, and still serve the other accounts of the slot.
  await deleteAccount(server.services, assistantId, new AbortController().signal);

  const { password, ...outcome } = await review().rotatePassword.mutate({ setId: made.setId, slot: 1 });
  expect(outcome).toEqual({ failed: [], missing: [assistant.email] });
  expect((await signIn(owner.email, old)).error?.code).toBe('invalid_credentials');
  // A changed password alone would leave devices signed in, so the session from before the
  // rotation must not be renewable either.
  const renewal = await makeAuthClient(server.url).refreshSession({ refresh_token: data.session?.refresh_token ?? '' });
  expect(renewal.error).toBeTruthy();
  expect((await signIn(owner.email, password)).error).toBeNull();

  const { personas } = await readSlot();
  // Each pair tells whether the account exists and whether it has a sign-in. The owner has just
  // signed in, the doctor never has, and the assistant's account is gone.
  expect(personas.map(({ exists, lastSignInAt }) => [exists, lastSignInAt !== null])).toEqual([
    [true, true],
    [true, false],
    [false, false],
  ]);
  await expect(review().rotatePassword.mutate({ setId: made.setId, slot: 2 })).rejects.toThrow('بهذا الرقم');
});

it('removes a revoked set whole, also one that is still being made, and nothing else', async () => {
  // A clinic outside both sets, there to show that the removal leaves others alone.
  const other = await server.makeClinic({ rana: ['owner'] });
  // May create demo accounts but not revoke them, so the refusal below shows that the two rights
  // are separate.
  const helper = await makeOperator(server, {
    roles: [],
    overrides: [{ on: 'demo_accounts', action: 'create', effect: 'allow' }],
  });
  const wish = { setId: made.setId, reason: REASON };
  await expect(helper.api.platform.appReview.revoke.mutate(wish)).rejects.toMatchObject({
    data: { code: 'FORBIDDEN' },
  });

  // Uses the seed of the first set on purpose: the tags must differ all the same, because the
  // addresses of the accounts are built from them.
  const second = await review().createSet.mutate({ ...SAUDI, markets: ['eg'], seed: 'spring' });
  await vi.waitFor(() => expect(count('organizations')).toBeGreaterThan(3), { interval: 5 });
  for (const { setId } of [made, second]) await review().revoke.mutate({ setId, reason: REASON });
  for (const { setId } of [made, second]) await untilStatus(setId, 'cleaned');

  const [one, two] = await review().list.query();
  expect(one?.tag).not.toBe(two?.tag);
  for (const { revokedAt, slots } of [one, two].flatMap((set) => set ?? [])) {
    // Revoked sets stay in the list with their plan; it is their clinics and accounts that no
    // longer exist.
    expect(revokedAt).not.toBeNull();
    expect(
      slots.flatMap(({ organizations, personas }) => [...organizations, ...personas]).some((it) => it.exists),
    ).toBe(false);
  }
  const { rows, store } = server.services;
  // The clinic that the reviewer founded must be gone too, although it was never part of the set's
  // plan and has a second owner.
  expect(rows.find('organizations', {}).map(({ id }) => id)).toEqual([other.organizationId]);
  expect(['patient_profiles', 'transactions', 'wallets', 'treatments'].map(count)).toEqual([0, 0, 0, 0]);
  expect(store.sqlite.prepare("select count(*) from accounts where email like '%@review.%'").pluck().get()).toBe(0);
});
