/*
 * Tests the account procedures from a client's side: a person of the test server calls the API,
 * and the results are read from the API or straight from the database. Most of it is about
 * deletion, which is requested, confirmed by a mailed code, scheduled, and carried out in the
 * background once its day has come. Tests reach that day by moving the clock or by rewriting the
 * stored date, then restart the server or call `keepDeletions`. All tests share one server and its
 * database, so each makes its own people and clinics.
 */
import { randomUUID } from 'node:crypto';
import { setImmediate } from 'node:timers/promises';
import { DAY_MS } from '@quorvelane/domain/durations';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { accountDeletionsOf } from '../auth/deletion/accountDeletions.ts';
import { keepDeletions } from '../auth/deletion/keepDeletions.ts';
import { soleOwnedClinics } from '../auth/deletion/soleOwnedClinics.ts';
import { linkCalendars } from '../googleCalendar/linkedCalendars.ts';
import { clinicOpeningsOf } from '../onboarding/clinicOpenings.ts';
import { platformHistoryOf } from '../operators/platformHistory.ts';
import { applyChange } from '../sync/applyChange.ts';
import type { Membership } from '../team/owners.ts';
import { startTestServer, type TestMember, type TestPerson, type TestServer } from '../test/startTestServer.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());
// Takes back the date that `vi.setSystemTime` has set; the next test would otherwise begin days
// later.
afterEach(() => {
  vi.useRealTimers();
});

/**
 * Both steps are needed: the request mails a code, and the deletion is scheduled once that code is
 * confirmed.
 */
const leave = async ({ api, email }: TestPerson) => {
  await api.account.requestDeletion.mutate();
  await api.account.confirmDeletion.mutate({ code: server.readCode(email) });
};

/**
 * Gives the day on which the clinic is to be deleted with its owner's account, null while it isn't
 * locked, and undefined once its row is gone.
 */
const lockOf = (organizationId: string) =>
  server.services.rows.read('organizations', organizationId)?.deletion_scheduled_for;

it('schedules a deletion only with the code, and takes it back', async () => {
  const person = await server.makePerson();
  const { account } = person.api;
  expect(await account.deletionStatus.query()).toEqual({
    state: 'none',
    scheduledFor: null,
    daysRemaining: null,
    soleOwnedOrganizations: [],
    blockedReason: null,
  });
  await account.requestDeletion.mutate();
  expect(await account.deletionStatus.query()).toMatchObject({ state: 'awaiting_confirmation' });
  // A wrong code leaves the request open: the right one is still taken below.
  await expect(account.confirmDeletion.mutate({ code: '12345' })).rejects.toThrow('الرمز غير صحيح');

  const code = server.readCode(person.email);
  await account.confirmDeletion.mutate({ code });
  // Its first answer was lost.
  await account.confirmDeletion.mutate({ code });
  const { scheduledFor, ...status } = await account.deletionStatus.query();
  expect(status).toMatchObject({ state: 'scheduled', daysRemaining: 30 });
  // The date may lie somewhat later than 30 days from now, but not earlier.
  expect(Date.parse(scheduledFor ?? '') - Date.now()).toBeGreaterThanOrEqual(30 * DAY_MS);
  await account.cancelDeletion.mutate();
  expect(await account.deletionStatus.query()).toMatchObject({ state: 'none', scheduledFor: null });
});

it('locks a clinic as long as its only owner is leaving', async () => {
  const { organizationId, members } = await server.makeClinic({ rana: ['owner', 'doctor'], sami: ['doctor'] });
  const { api } = members.rana;
  await leave(members.rana);
  const { scheduledFor, soleOwnedOrganizations } = await api.account.deletionStatus.query();
  expect(soleOwnedOrganizations).toEqual([
    { id: organizationId, name: 'عيادة الاختبار', otherMemberCount: 1, isLeftByAll: false },
  ]);
  // The clinic carries the very date of its owner's account, so both are due together.
  expect(lockOf(organizationId)).toBe(scheduledFor);

  // Changes the roles through `applyChange` instead of writing the row, since the lock has to
  // follow from the change itself. The row is read anew and sent whole, with the roles as JSON
  // text.
  const setRoles = (...roles: string[]) => {
    const { rows } = server.services;
    const row = { ...rows.read('user_organization_associations', members.sami.memberId), roles: JSON.stringify(roles) };
    applyChange(server.services, null, { table: 'user_organization_associations', id: members.sami.memberId, row });
  };
  // A second owner who stays lifts the lock, though rana is still leaving. Once sami is a doctor
  // again, the same date returns.
  setRoles('owner');
  expect(lockOf(organizationId)).toBeNull();
  setRoles('doctor');
  expect(lockOf(organizationId)).toBe(scheduledFor);
  await api.account.cancelDeletion.mutate();
  expect(lockOf(organizationId)).toBeNull();
});

it('warns the last of several owners who leave, locks the clinic until then, and keeps it if one stays', async () => {
  const { organizationId, members } = await server.makeClinic({ rana: ['owner'], nour: ['owner'] });
  const { rana, nour } = members;
  // An empty list means that the clinic doesn't depend on this person. `[true]` means that all its
  // owners would be gone, and `[false]` that this person is its one owner.
  const warningOf = async ({ api }: TestPerson) =>
    (await api.account.deletionStatus.query()).soleOwnedOrganizations.map(({ isLeftByAll }) => isLeftByAll);
  const dateOf = async ({ api }: TestPerson) => (await api.account.deletionStatus.query()).scheduledFor;
  const disable = (one: TestMember, other: TestMember) =>
    one.api.teamMembers.setMemberDisabled.mutate({ organizationId, membershipId: other.memberId, disabled: true });

  // One of two owners leaves: nour still has the clinic, so rana gets no warning and nothing is
  // locked.
  await leave(rana);
  expect([await warningOf(rana), lockOf(organizationId)]).toEqual([[], null]);
  // Who stays reads it before asking to leave as well, and can't be shut out by the one who leaves.
  expect(await warningOf(nour)).toEqual([true]);
  await expect(disable(rana, nour)).rejects.toThrow('المالك الوحيد');

  // Three days apart, the two dates differ, which shows below that the lock takes the later one:
  // the clinic has an owner until nour's account goes too.
  vi.setSystemTime(Date.now() + 3 * DAY_MS);
  await leave(nour);
  expect([await warningOf(rana), await warningOf(nour)]).toEqual([[true], [true]]);
  expect(lockOf(organizationId)).toBe(await dateOf(nour));
  await rana.api.account.cancelDeletion.mutate();
  // Now rana stays, so the lock is gone and nour needs no warning. It is rana who is warned, as
  // she would be the last to leave if she asked again.
  expect([await warningOf(rana), await warningOf(nour), lockOf(organizationId)]).toEqual([[true], [], null]);
  await leave(rana);
  // Cancelling and leaving again gives nour a new date, counted from the same day as rana's.
  await nour.api.account.cancelDeletion.mutate();
  await leave(nour);
  // Within one hour: on the same day at the same time.
  expect(await dateOf(nour)).toBe(await dateOf(rana));

  const { store } = server.services;
  // Makes a single account due by changing its stored date. Moving the clock would make nour's due
  // as well.
  const setDay = store.sqlite.prepare('update account_deletions set scheduled_for = ? where account_id = ?');
  setDay.run(new Date().toISOString(), rana.userId);
  await server.restart();
  await vi.waitFor(() => expect(server.services.accounts.findAccount({ id: rana.userId })).toBeUndefined());
  // The deletion of rana's account must not take the clinic along or change its date: nour still
  // owns it.
  expect(lockOf(organizationId)).toBe(await dateOf(nour));
  expect(await warningOf(nour)).toEqual([false]);

  await nour.api.account.cancelDeletion.mutate();
  expect(lockOf(organizationId)).toBeNull();
  const enabling = { organizationId, membershipId: rana.memberId, disabled: false };
  // The membership outlives the account, but can't be enabled again, as nobody could sign in to
  // it.
  await expect(nour.api.teamMembers.setMemberDisabled.mutate(enabling)).rejects.toThrow('حُذف حساب هذا العضو');
});

// Rana owns one clinic alone and is a doctor in another. The test puts distinct texts into both,
// lets her account be deleted, and then searches the database for what is left of them.
it('deletes the account on its day: its own clinic wholly, and nothing of the others', async () => {
  const own = await server.makeClinic({ rana: ['owner'], sami: ['doctor'] });
  const other = await server.makeClinic({ huda: ['owner'] });
  const { rana, sami } = own.members;
  const { store, rows } = server.services;
  const memberId = randomUUID();
  // Adds a patient and a treatment by that doctor. Both carry the same text, so a single search
  // finds the traces of either.
  const treat = (organizationId: string, doctorId: string, name: string) => {
    const [patientId, treatmentId] = [randomUUID(), randomUUID()];
    const actor = { userId: rana.userId, memberId: doctorId, batchId: randomUUID() };
    const patient = { organization_id: organizationId, first_name: name };
    const treatment = { patient_profile_id: patientId, assigned_organization_member_id: doctorId, notes: name };
    applyChange(server.services, actor, { table: 'patient_profiles', id: patientId, row: patient });
    applyChange(server.services, actor, { table: 'treatments', id: treatmentId, row: treatment });
  };
  const [profile] = rows.find('user_profiles', { user_id: rana.userId });
  const membership = { user_id: rana.userId, organization_id: other.organizationId, roles: '["doctor"]' };
  // Makes rana a member of the clinic that huda owns, under the id that was drawn above.
  applyChange(server.services, null, { table: 'user_organization_associations', id: memberId, row: membership });
  store.transaction(() =>
    rows.write('user_profiles', { ...profile, id: profile?.id ?? '', first_name: 'رنا', gender: 'f' }),
  );
  treat(own.organizationId, rana.memberId, 'مريض العيادة المحذوفة');
  treat(other.organizationId, memberId, 'مريض العيادة الباقية');
  linkCalendars(server.services, rana.userId, { subject: 'google-layla', email: 'layla@gmail.test' });
  const opening = { organization_id: other.organizationId, created_by: rana.userId, opened_at: '2026-01-01' };
  clinicOpeningsOf(store).add({ ...opening, onboarded_by: 'reseller' });
  const change = { actor_id: 'support', action: 'users.changeEmail', target: rana.userId, reason: null };
  // The address stands in the linked calendar and in this entry too, so the search for it below
  // covers both places.
  platformHistoryOf(store).note({ ...change, details: { from: 'layla@gmail.test' } });
  await leave(rana);

  /** Every table of the database in which the text stands. */
  const tracesOf = (text: string) =>
    server.services.store.sqlite
      .prepare<[], string>("select name from sqlite_schema where type = 'table'")
      .pluck()
      .all()
      .filter((table) =>
        JSON.stringify(server.services.store.sqlite.prepare(`select * from "${table}"`).all()).includes(text),
      );

  // `setSystemTime` moves the date but no running timer. The restart makes the server look for due
  // deletions now.
  vi.setSystemTime(Date.now() + 30 * DAY_MS);
  await server.restart();
  // After exactly 30 days, 0 days remain but the account is still there, since the date may lie a
  // little later.
  expect(await rana.api.account.deletionStatus.query()).toMatchObject({ state: 'scheduled', daysRemaining: 0 });

  vi.setSystemTime(Date.now() + DAY_MS);
  // Once the day has passed, cancelling is refused even before the deletion has run: it could
  // begin at any moment.
  await expect(rana.api.account.cancelDeletion.mutate()).rejects.toThrow('بدأ حذف حسابك');
  await server.restart();
  // The deletion runs in the background after the start, so the test waits for the account to
  // vanish before it searches.
  await vi.waitFor(() => expect(server.services.accounts.findAccount({ email: rana.email })).toBeUndefined());
  expect(tracesOf('مريض العيادة المحذوفة')).toEqual([]);
  expect(tracesOf('layla@gmail.test')).toEqual([]);
  expect(tracesOf('ليلى نصّار')).toEqual([]);
  // The devices of its members are still to hear that it is gone.
  expect(tracesOf(own.organizationId)).toEqual(['sync_operations']);
  // Other tables may hold the text as well, hence `arrayContaining`; these three must.
  expect(tracesOf('مريض العيادة الباقية')).toEqual(
    expect.arrayContaining(['patient_profiles', 'treatments', 'audit_log']),
  );

  // What operators did with the account stays known, and so does who opened a clinic for its owner.
  expect(platformHistoryOf(server.services.store).about(rana.userId)).toMatchObject([{ ...change, details: {} }]);
  expect(clinicOpeningsOf(server.services.store).onboardedBy('reseller')).toEqual([other.organizationId]);

  // The newest entry in the log of the clinic that stays: the deletion closed the membership
  // there, under rana's own name.
  const left = server.services.store.sqlite
    .prepare<[string], object>('select * from audit_log where organization_id = ? order by id desc')
    .get(other.organizationId);
  expect(left).toMatchObject({ table_name: 'user_organization_associations', performed_by_user_name: 'رنا' });

  const after = server.services.rows;
  // In the clinic that stays, the membership is disabled rather than removed, and the profile
  // keeps the first name but loses the gender: the treatments still refer to that member.
  expect(after.read('user_organization_associations', memberId)?.disabled_at).not.toBeNull();
  expect(after.find('user_profiles', { user_id: rana.userId })).toMatchObject([{ first_name: 'رنا', gender: null }]);
  expect(after.find('user_preferences', { user_id: rana.userId })).toEqual([]);
  expect((await rana.auth.refreshSession()).error?.name).toBe('AuthSessionMissingError');
  // Sami's clinic is gone, but his account and session are his own and go on.
  expect((await sami.auth.refreshSession()).error).toBeNull();
});

// What is to be deleted must be looked up again when its turn comes, not once at the beginning.
// Here one clinic gets another owner and one account a later date while the deletions are already
// running.
it('keeps what is no longer to be deleted by the time its turn comes', async () => {
  const first = await server.makeClinic({ rana: ['owner'], sami: ['doctor'] });
  const second = await server.makeClinic({ rana: ['doctor'], sami: ['doctor'] });
  const unbanned = await server.makePerson();
  const { accounts, rows, store } = server.services;
  const { rana } = first.members;
  // Writes the membership directly, past `applyChange`, with the given fields laid over the stored
  // row.
  const change = (memberId: string, row: Partial<Membership>) =>
    store.transaction(() =>
      rows.write('user_organization_associations', {
        ...(rows.read('user_organization_associations', memberId) as Membership),
        ...row,
      }),
    );
  // Gives the second clinic's membership to the first one's rana, who thereby owns two clinics
  // alone.
  change(second.members.rana.memberId, { user_id: rana.userId, roles: '["owner"]' });
  // Which one is deleted first follows from their members' random ids.
  const isInOrder = soleOwnedClinics(server.services, rana.userId)[0]?.id === first.organizationId;
  const [deleted, kept] = isInOrder ? [first, second] : [second, first];
  const setDay = store.sqlite.prepare('update account_deletions set scheduled_for = ? where account_id = ?');
  // Both accounts are past their day. Rana's is a day earlier, so that the other one is still
  // waiting while hers is deleted.
  for (const [{ userId }, day] of [[rana, '2026-01-01'] as const, [unbanned, '2026-01-02'] as const]) {
    accountDeletionsOf(store).schedule(userId);
    setDay.run(day, userId);
  }

  const end = keepDeletions(server.services);
  // Meanwhile one clinic is being deleted.
  change(kept.members.sami.memberId, { roles: '["owner"]' });
  // Scheduling again replaces the past day by one in the future, so this account is no longer due.
  accountDeletionsOf(store).schedule(unbanned.userId);
  await vi.waitFor(() => expect(accounts.findAccount({ id: rana.userId })).toBeUndefined());
  // Lets the event loop turn once more before the end, so that a wrong deletion of the second
  // account would have had its chance to begin.
  await setImmediate();
  end();
  expect(rows.read('organizations', deleted.organizationId)).toBeUndefined();
  expect(rows.read('organizations', kept.organizationId)).toBeDefined();
  expect(accounts.findAccount({ id: unbanned.userId })).toBeDefined();
});

it('deletes an account without clinic and name at once, and no other', async () => {
  const { members } = await server.makeClinic({ rana: ['doctor'] });
  // Being a member of a clinic is enough for a refusal, even for somebody who owns none.
  await expect(members.rana.api.account.deleteEmpty.mutate()).rejects.toThrow('في هذا الحساب بيانات');
  const { api, email, userId } = await server.makePerson();
  // No code and no waiting here: there is nothing in the account that could be lost.
  await api.account.deleteEmpty.mutate();
  expect(server.services.accounts.findAccount({ email })).toBeUndefined();
  expect(server.services.rows.find('user_profiles', { user_id: userId })).toEqual([]);
});

it('cancels a change of e-mail address', async () => {
  const { auth, api } = await server.makePerson();
  const email = `${randomUUID()}@clinic.test`;
  await auth.updateUser({ email });
  await api.account.cancelEmailChange.mutate();
  expect((await auth.getUser()).data.user?.new_email).toBeUndefined();
  // The code was mailed before the change was cancelled. It must be worthless now, or the old mail
  // could still bring the new address into force.
  const { error } = await auth.verifyOtp({ type: 'email_change', email, token: server.readCode(email) });
  expect(error?.code).toBe('otp_expired');
});

it('refuses a user who was banned after the session began', async () => {
  const person = await server.makePerson();
  const now = new Date().toISOString();
  const { rows, store } = server.services;
  const ban = { id: randomUUID(), user_id: person.userId, created_at: now, updated_at: now };
  // The ban is written straight into the table and the session isn't touched, so the refusal shows
  // that bans are looked up when a call comes in, not just at sign-in.
  store.transaction(() => rows.write('user_bans', ban));
  await expect(person.api.account.deletionStatus.query()).rejects.toMatchObject({ data: { code: 'FORBIDDEN' } });
});
