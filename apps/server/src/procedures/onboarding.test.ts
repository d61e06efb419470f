/*
 * Opens clinics and goes through the first steps by way of people's API clients, then compares the
 * answers with the rows in the server's own store. One server serves all tests, so each makes its
 * own people and clinics and looks rows up by their ids. The helpers cover what tests share:
 * opening a clinic, inviting somebody by a directly written row, and a clinic whose treatment
 * types can be added and archived.
 */
import { randomUUID } from 'node:crypto';
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { afterAll, afterEach, beforeAll, describe, expect, it, vi } from 'vitest';
import { deleteAccount } from '../auth/deletion/deleteAccount.ts';
import { completeEarlierMembers } from '../onboarding/completeOnboarding.ts';
import type { CreateOrganizationInput } from '../onboarding/createOrganizationInput.ts';
import { rightsOf } from '../rights/rightsOf.ts';
import { applyChange } from '../sync/applyChange.ts';
import { setMemberDisabled } from '../team/setMemberDisabled.ts';
import { startTestServer, type TestPerson, type TestServer } from '../test/startTestServer.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());
// One test moves the clock by half an hour. Resetting it here and not at the end of that test
// brings the real time back even if an expectation fails.
afterEach(() => void vi.useRealTimers());

/**
 * A valid request with nothing optional in it: currencies, location, description and address are
 * left out, so tests see what the server fills in.
 */
const LIGHT: CreateOrganizationInput = {
  name: 'عيادة النور',
  country: 'SY',
  city: 'دمشق',
  timezone: 'Asia/Damascus',
  preferences: {
    primaryHexColor: null,
    numberingSystem: 'arab',
    currencyDisplayPreference: 'standard',
    hourCycle: 'follow_device',
    toothNumberingSystem: 'iso_3950',
  },
};

/**
 * Overrides replace whole top-level keys, so a test that changes one preference has to spread
 * `LIGHT.preferences` itself. A key given as undefined also replaces the default, which is how a
 * test sends no time zone.
 */
const open = ({ api }: TestPerson, input: Partial<CreateOrganizationInput> = {}) =>
  api.organization.create.mutate({ ...LIGHT, ...input }).then(({ organizationId }) => organizationId);

/**
 * Counts membership rows, disabled ones included, as nothing but the user is asked for.
 */
const clinicsOf = ({ userId }: TestPerson) =>
  server.services.rows.find('user_organization_associations', { user_id: userId }).length;

/**
 * Writes the pending invitation straight into the table, without the procedure that creates
 * invitations. The id it returns is what `invite.respond` needs.
 */
const invite = ({ email }: TestPerson, organization_id: string, inviter: TestPerson) => {
  const id = randomUUID();
  // Roles are stored as JSON text, hence a string and not an array.
  const row = { organization_id, inviter_user_id: inviter.userId, invited_email: email, roles: '["assistant"]' };
  applyChange(server.services, null, {
    table: 'user_organization_invites',
    id,
    row: { ...row, status: 'pending', created_at: new Date().toISOString() },
  });
  return id;
};

/**
 * Returns the clinic along with functions bound to it, so a test can change its treatment types
 * step by step.
 */
const openNew = async () => {
  const rana = await server.makePerson();
  const organizationId = await open(rana);
  const { rows } = server.services;
  return {
    organizationId,
    rana,
    add: () => {
      const id = randomUUID();
      applyChange(server.services, null, { table: 'treatment_types', id, row: { organization_id: organizationId } });
      return id;
    },
    // Leaves the treatment type itself as it is. Archiving is a separate row that ties the type to
    // this clinic.
    archive: (treatment_type_id: string) =>
      applyChange(server.services, null, {
        table: 'treatment_type_organization_customizations',
        id: randomUUID(),
        row: { treatment_type_id, organization_id: organizationId, archived: 1 },
      }),
    // Reads the row anew at each call, so it can be compared before and after a change.
    showsPublic: () => rows.read('organizations', organizationId)?.show_public_treatment_types,
  };
};

describe('a new clinic', () => {
  it('has all that it needs, and its creator as owner and doctor', async () => {
    const rana = await server.makePerson();
    const location = { latitude: 33.5, longitude: 36.3, altitude: 690, source: 'map' } as const;
    // The name has a space in front, and the row below must hold it without.
    const id = await open(rana, { name: ' عيادة النور ', location, description: 'للأطفال', addressLine: 'المزة' });
    const { rows, store } = server.services;
    expect(rows.read('organizations', id)).toMatchObject({
      name: 'عيادة النور',
      city: 'دمشق',
      latitude: 33.5,
      location_source: 'map',
      altitude: 690,
      description: 'للأطفال',
      address_line: 'المزة',
      locale: 'ar_SY',
      simulation: 'none',
      show_public_treatment_types: 1,
    });
    // No currencies were sent, so these two are filled in by the server. The array also demands
    // that there is exactly one row of preferences.
    expect(rows.find('organization_preferences', { organization_id: id })).toMatchObject([
      { enabled_currencies: '["SYP_adjusted2026","USD"]', numbering_system: 'arab' },
    ]);
    const rights = rightsOf(rows, rana.userId, id);
    expect(rights?.roles).toEqual(['doctor', 'owner']);
    expect(rights?.may('treatment_types.edit')).toBe(true);
    // Plucking gives the bare metadata texts of this clinic's history, which must have exactly
    // three entries.
    const history = store.sqlite.prepare('select metadata from audit_log where organization_id = ?').pluck().all(id);
    expect(history).toHaveLength(3);
    // Joined into one text, so a single check shows that the street address is in none of the
    // entries.
    expect(history.join()).not.toContain('المزة');
  });

  // The sent zone counts only if it fits the country. Europe/Berlin sent with SY gives
  // Asia/Damascus, while Asia/Gaza stays for PS, which has more than one zone.
  it.each([
    ['of its country', 'SY', 'Asia/Damascus', 'Asia/Damascus'],
    ['of the preset, when the computer is set to another country', 'SY', 'Europe/Berlin', 'Asia/Damascus'],
    ['as sent where a country has several', 'PS', 'Asia/Gaza', 'Asia/Gaza'],
    ['of the preset, when the sent one is none', 'EG', 'Mars/Olympus', 'Africa/Cairo'],
    ['of the preset, when none is sent', 'AE', undefined, 'Asia/Dubai'],
  ] as const)('has the time zone %s', async (_, country, timezone, expected) => {
    const id = await open(await server.makePerson(), { country, timezone });
    expect(server.services.rows.read('organizations', id)?.timezone).toBe(expected);
  });

  it('is created once, however often that is sent, with the values that came last', async () => {
    const rana = await server.makePerson();
    // Both requests are under way at once, so this also covers a second one that arrives before
    // the first is answered.
    const [first, second] = await Promise.all([open(rana), open(rana)]);
    expect(second).toBe(first);
    // The space at the end does not make it another name, so the same clinic comes back and takes
    // over the new city.
    expect(await open(rana, { name: `${LIGHT.name} `, city: 'حلب' })).toBe(first);
    expect(clinicsOf(rana)).toBe(1);
    expect(server.services.rows.read('organizations', first)?.city).toBe('حلب');
    // Repeats are recognised for each person: the same values from somebody else open another
    // clinic.
    expect(await open(await server.makePerson())).not.toBe(first);
  });

  it('is a further one if the name differs, half an hour later, or once the first is set up', async () => {
    const rana = await server.makePerson();
    const first = await open(rana);
    const other = await open(rana, { name: 'عيادة الياسمين' });
    // Once the first steps in a clinic are done, sending its values again no longer counts as a
    // repeat. That is what makes `branch` a new clinic.
    await rana.api.onboarding.completeMembership.mutate({ organizationId: first });
    const branch = await open(rana);
    // The first steps of `branch` are still open, so only the time that passed can make the fourth
    // clinic a new one. Just `Date` is faked; timers run on, and the requests with them.
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 30 * MINUTE_MS });
    // A set drops duplicates, so a size of 4 means that no two ids are the same.
    expect(new Set([first, other, branch, await open(rana)]).size).toBe(4);
  });

  // Typed as plain objects so that values which the input type forbids can be sent at all. The
  // spaces fail because nothing is left after trimming, and 91 because latitude ends at 90.
  it.each<[string, object]>([
    ['a name of 10,000 letters', { name: 'ن'.repeat(10_000) }],
    ['a name of spaces', { name: '   ' }],
    ['an unknown currency', { enabledCurrencies: ['USD', 'XYZ'] }],
    ['a made-up country', { country: 'XX' }],
    ['a point beyond the poles', { location: { latitude: 91, longitude: 0, source: 'gps' } }],
    ['a colour that is none', { preferences: { ...LIGHT.preferences, primaryHexColor: 'red' } }],
  ])('is refused with %s', async (_, input) => {
    const rana = await server.makePerson();
    await expect(open(rana, input)).rejects.toMatchObject({ data: { code: 'BAD_REQUEST' } });
    // A refused request must leave no half-opened clinic behind.
    expect(clinicsOf(rana)).toBe(0);
  });

  it('is refused to a person who has just created ten', async () => {
    const rana = await server.makePerson();
    // The names "0" to "9" differ, so each request opens a clinic of its own and none counts as a
    // repeat.
    for (let index = 0; index < 10; index++) await open(rana, { name: `${index}` });
    await expect(open(rana, { name: '10' })).rejects.toMatchObject({
      data: { code: 'TOO_MANY_REQUESTS', retryAfterSeconds: expect.any(Number) },
    });
    // Sending the tenth again still succeeds, as it opens nothing new. The limit holds for new
    // clinics, and the count stays at ten.
    expect(await open(rana, { name: '9' })).toBeDefined();
    expect(clinicsOf(rana)).toBe(10);
  });
});

describe('the first steps', () => {
  it('are known for each clinic of a member, until they are done', async () => {
    const [rana, huda] = await Promise.all([server.makePerson(), server.makePerson()]);
    const organizationId = await open(rana);
    // Huda joins as an assistant through the invitation, so the clinic has one member who opened
    // it and one who did not.
    await huda.api.invite.respond.mutate({ inviteId: invite(huda, organizationId, rana), action: 'accept' });
    const stateOf = ({ api }: TestPerson) => api.onboarding.state.query();
    const name = 'عيادة النور';
    const own = { organizationId, name, completed: false, createdByMe: true, roles: ['doctor', 'owner'] };
    expect(await stateOf(rana)).toEqual({ hasSavedName: false, memberships: [own] });
    const joined = { organizationId, name, completed: false, createdByMe: false, roles: ['assistant'] };
    expect((await stateOf(huda)).memberships).toEqual([joined]);

    // Only Huda's membership is finished. The last expectation of this test shows that Rana's
    // stays open in the same clinic.
    await huda.api.onboarding.completeMembership.mutate({ organizationId });
    const names = { firstName: ' هدى ', lastName: 'المصري', gender: 'female', title: null } as const;
    // `hasSavedName` belongs to the person and `completed` to a membership, so saving a name
    // changes the former alone.
    await huda.api.profile.upsert.mutate(names);
    expect(await stateOf(huda)).toEqual({ hasSavedName: true, memberships: [{ ...joined, completed: true }] });
    expect((await stateOf(rana)).memberships).toEqual([own]);
  });

  it('are done for everybody who was a member before first steps existed', async () => {
    const { organizationId, members } = await server.makeClinic({ rana: ['owner'] });
    const { userId, api } = members.rana;
    const { rows, store } = server.services;
    // A function, since the row is rewritten below and has to be read again after that.
    const preferences = () => rows.find('user_preferences', { user_id: userId })[0];
    store.transaction(() => rows.write('user_preferences', { id: '', ...preferences(), onboarding_completed: 0 }));
    // Puts the server back to the time before first steps: without this value,
    // `completeEarlierMembers` takes the present members for earlier ones and finishes theirs.
    store.sqlite.prepare("delete from server_values where name = 'first_steps'").run();
    store.transaction(() => completeEarlierMembers(store, rows));
    expect(preferences()?.onboarding_completed).toBe(1);
    // Besides true and false, `createdByMe` can be null, as for this clinic that comes from
    // `makeClinic`.
    expect((await api.onboarding.state.query()).memberships).toEqual([
      { organizationId, name: 'عيادة الاختبار', completed: true, createdByMe: null, roles: ['owner'] },
    ]);

    // The opposite case: Sami comes after the earlier members were dealt with, so a restart must
    // not finish his first steps for him.
    const sami = await server.makePerson();
    await open(sami);
    await server.restart();
    const [fresh] = server.services.rows.find('user_preferences', { user_id: sami.userId });
    expect(fresh?.onboarding_completed).toBe(0);
  });

  it('are left out for disabled members, and closed to strangers', async () => {
    const [rana, huda, stranger] = await Promise.all([server.makePerson(), server.makePerson(), server.makePerson()]);
    const organizationId = await open(rana);
    await huda.api.invite.respond.mutate({ inviteId: invite(huda, organizationId, rana), action: 'accept' });
    // All three calls name a clinic that the stranger does not belong to, and membership is
    // checked before anything else happens.
    for (const call of ['completeMembership', 'hidePublicServices', 'showPublicServices'] as const) {
      await expect(stranger.api.onboarding[call].mutate({ organizationId })).rejects.toThrow('FORBIDDEN');
    }
    // Huda is a member, but an assistant lacks the right `treatment_types.edit` that this call
    // needs.
    await expect(huda.api.onboarding.showPublicServices.mutate({ organizationId })).rejects.toThrow('FORBIDDEN');

    const [membership] = server.services.rows.find('user_organization_associations', { user_id: huda.userId });
    if (membership) setMemberDisabled(server.services, rana, membership, true);
    expect((await huda.api.onboarding.state.query()).memberships).toEqual([]);
  });

  it('are forgotten with their clinic, and so is who opened it', async () => {
    const rana = await server.makePerson();
    const organizationId = await open(rana);
    const { store } = server.services;
    // Asks the tables directly, one count for each. The name goes into the text of the query
    // because SQL parameters cannot stand for tables.
    const count = () =>
      ['organization_member_onboardings', 'clinic_openings'].map((table) =>
        store.sqlite.prepare(`select count(*) from ${table} where organization_id = ?`).pluck().get(organizationId),
      );
    expect(count()).toEqual([1, 1]);
    // Rana is the clinic's only member, so it goes with her account. The signal is required but
    // never aborted here.
    await deleteAccount(server.services, rana.userId, new AbortController().signal);
    expect(count()).toEqual([0, 0]);
  });

  it('end for the account on all of its devices', async () => {
    const { api, userId } = await server.makePerson();
    // Called twice on purpose: a second device may send the same, which must neither fail nor add
    // a second row.
    await api.account.completeOnboarding.mutate();
    await api.account.completeOnboarding.mutate();
    expect(server.services.rows.find('user_preferences', { user_id: userId })).toMatchObject([
      { onboarding_completed: 1 },
    ]);
  });
});

// Goes through the states in order: no service, one that is archived, one that can be offered.
// Only the last lets the public ones be hidden, because patients would otherwise find the clinic
// without services. `showsPublic` confirms that a refusal leaves the row at 1.
it('hides the services of all clinics only once the clinic offers its own', async () => {
  const { organizationId, rana, add, archive, showsPublic } = await openNew();
  const { hidePublicServices, showPublicServices } = rana.api.onboarding;
  expect(await hidePublicServices.mutate({ organizationId })).toEqual({ hidden: false });
  archive(add());
  expect(await hidePublicServices.mutate({ organizationId })).toEqual({ hidden: false });
  expect(showsPublic()).toBe(1);
  add();
  expect(await hidePublicServices.mutate({ organizationId })).toEqual({ hidden: true });
  expect(showsPublic()).toBe(0);
  expect(await showPublicServices.mutate({ organizationId })).toEqual({ shown: true });
  expect(showsPublic()).toBe(1);
});
