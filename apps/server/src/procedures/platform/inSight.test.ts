/*
 * Checks how far operators see into clinics and their people, according to their rights. The
 * platform owner sees everything, the reseller just the clinic that was onboarded by him, and
 * support staff find people by whole contacts. The two clinics are built to invite leaks: their
 * names differ in one letter, and one person is an owner in both. The tests share this data and
 * build on each other's changes, so the 5,000 clinics are added by the last one.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { clinicOpeningsOf } from '../../onboarding/clinicOpenings.ts';
import { makeOperator } from '../../test/makeOperator.ts';
import { shortestTimes } from '../../test/shortestTimes.ts';
import { startTestServer, type TestPerson, type TestServer } from '../../test/startTestServer.ts';

/**
 * Reads every clinic with its members, as the yardstick for the speed test at the end.
 */
const CLINICS_WITH_MEMBERS = `select * from organizations
  join user_organization_associations on organization_id = organizations.id`;

let server: TestServer;
let platformOwner: TestPerson;
let reseller: TestPerson;
let support: TestPerson;
type Clinic = Awaited<ReturnType<typeof makeClinic>>;
let own: Clinic;
let foreign: Clinic;

/**
 * Makes a clinic with two owners, of whom one is also a doctor, and an assistant who owns nothing.
 * With `onboarded_by`, the clinic comes into that operator's sight.
 */
const makeClinic = async (name: string, city: string, onboarded_by?: string) => {
  const clinic = await server.makeClinic({ rana: ['owner'], sami: ['doctor', 'owner'], lina: ['assistant'] });
  const { organizationId, members } = clinic;
  const { rows, store } = server.services;
  store.transaction(() => {
    const known = rows.read('organizations', organizationId);
    // The spread of `known` keeps the columns that aren't set here.
    rows.write('organizations', { ...known, id: organizationId, name, city });
    // Both owners get the same name, with the city as last name. The owner shown in a search is
    // thus the same whichever of them counts as the first. `lina` stays without a name.
    for (const { userId } of [members.rana, members.sami]) {
      const [profile] = rows.find('user_profiles', { user_id: userId });
      if (profile) rows.write('user_profiles', { ...profile, first_name: 'رنا', last_name: city });
    }
    const opened_at = new Date().toISOString();
    const opening = { organization_id: organizationId, created_by: members.rana.userId, opened_at };
    // This entry is the only link between the reseller and a clinic; the foreign one gets none.
    if (onboarded_by) clinicOpeningsOf(store).add({ ...opening, onboarded_by });
  });
  return clinic;
};

beforeAll(async () => {
  server = await startTestServer();
  platformOwner = await makeOperator(server);
  support = await makeOperator(server, { roles: ['superadmin_support'] });
  reseller = await makeOperator(server, {
    roles: ['superadmin_reseller'],
    overrides: [{ on: 'team_members', action: 'list', effect: 'allow' }],
  });
  own = await makeClinic('عيادة الأمل', 'حمص', reseller.userId);
  foreign = await makeClinic('عيادة الامل', 'حلب');
  // Somebody who works in both leads to neither from the other.
  const { rows, store } = server.services;
  const created_at = new Date().toISOString();
  // An owner of the reseller's clinic becomes an owner of the foreign one too. Any query that goes
  // from person to clinic without regard to sight would now show the foreign clinic.
  const place = { organization_id: foreign.organizationId, user_id: own.members.sami.userId, created_at };
  store.transaction(() => {
    rows.write('user_organization_associations', { id: randomUUID(), ...place, roles: '["owner"]' });
  });
});
afterAll(() => server.stop());

/** All that an operator can ask about a clinic and its people. */
const askAll = ({ api }: TestPerson, organizationId: string, userIds: string[], terms: string[]) => {
  const { organizations, teamMembers, users } = api.platform;
  const eq = (field: 'id' | 'owner_user_id', value: string) => ({ where: [{ field, op: 'eq' as const, value }] });
  // The order of the questions is fixed, so two runs with equally many people and terms can be
  // compared answer by answer. Three people and five terms give 7 + 3 × 2 + 5 × 2 = 23 answers.
  return [
    organizations.list.query({}),
    organizations.list.query(eq('id', organizationId)),
    organizations.list.query({ where: [{ field: 'id', op: 'in', value: [organizationId] }] }),
    organizations.activeBans.query({ organizationIds: [organizationId] }),
    teamMembers.listClinics.query({}),
    teamMembers.listMembers.query({ orgId: organizationId }),
    users.memberships.query({ where: [{ field: 'organization_id', op: 'eq', value: organizationId }] }),
    ...userIds.flatMap((userId) => [
      organizations.list.query(eq('owner_user_id', userId)),
      users.memberships.query({ where: [{ field: 'user_id', op: 'eq', value: userId }] }),
    ]),
    ...terms.flatMap((term) => [organizations.search.query({ term }), teamMembers.searchClinics.query({ term })]),
  ];
};

it('tells a reseller of a foreign clinic as little as of one that does not exist', async () => {
  const { rana, sami, lina } = foreign.members;
  const people = [rana, sami, lina];
  const terms = ['عيادة الأمل', 'حلب', ...people.map(({ email }) => email)];
  // Refusals are kept as text beside the results. A foreign clinic that is refused where an
  // unknown one gives an empty list would therefore show up as a difference.
  const answers = async (organizationId: string, userIds: string[], searched: string[]) =>
    (await Promise.allSettled(askAll(reseller, organizationId, userIds, searched))).map((result) =>
      result.status === 'fulfilled' ? result.value : String(result.reason),
    );
  const told = await answers(
    foreign.organizationId,
    people.map(({ userId }) => userId),
    terms,
  );
  // As many made-up people as there are real ones, or the two lists of answers would differ in
  // length.
  const nobody = people.map(() => randomUUID());
  // The clinic name is the same in both runs, because it also matches the reseller's own clinic
  // and so has to give the same hit in both.
  const unknown = ['عيادة الأمل', 'لا أحد', ...nobody.map((name) => `${name}@clinic.test`)];
  expect(told).toEqual(await answers(randomUUID(), nobody, unknown));
  // Guards against an empty success: if every question were refused, both runs would be equal as
  // well.
  expect(JSON.stringify(told)).toContain(own.organizationId);
  expect(
    JSON.stringify(await answers(own.organizationId, [own.members.sami.userId], [own.members.sami.email])),
  ).not.toContain(foreign.organizationId);
});

it('finds clinics by each of their owners, as far as the operator may see them', async () => {
  // Gives pairs of a clinic and the owner through whom it was found, which need not be its first
  // owner.
  const ownedBy = async (operator: TestPerson, ...userIds: string[]) => {
    const where = [{ field: 'owner_user_id' as const, op: 'in' as const, value: userIds }];
    const { data } = await operator.api.platform.organizations.list.query({ where });
    return data.map(({ id, owner_user_id }) => [id, owner_user_id]);
  };
  const { rana, sami, lina } = own.members;
  // `sami` owns both clinics, the foreign one through the membership added in `beforeAll`.
  const both = [own.organizationId, foreign.organizationId].map((id) => [id, sami.userId]);
  expect(await ownedBy(platformOwner, rana.userId)).toEqual([[own.organizationId, rana.userId]]);
  expect(await ownedBy(platformOwner, sami.userId)).toEqual(expect.arrayContaining(both));
  // The same question by the reseller gives one clinic less, without an error that would hint at
  // the other.
  expect(await ownedBy(reseller, sami.userId)).toEqual([[own.organizationId, sami.userId]]);
  // Three people are asked for. Two of them own the first clinic, which must still come once; the
  // second comes through `sami`, and `lina` owns none. That makes 2.
  expect(await ownedBy(platformOwner, rana.userId, sami.userId, lina.userId)).toHaveLength(2);
  expect(await ownedBy(platformOwner, lina.userId)).toEqual([]);
});

it('adds owner and city only to clinics that share a name', async () => {
  const search = async (term: string, { api } = platformOwner) =>
    (await api.platform.organizations.search.query({ term })).data;
  // The term is spelled without the hamza and still finds both spellings, so both count as the
  // same name and need owner and city to be told apart.
  expect(await search('الامل')).toEqual([
    { id: foreign.organizationId, name: 'عيادة الامل', ownerName: 'رنا حلب', city: 'حلب' },
    { id: own.organizationId, name: 'عيادة الأمل', ownerName: 'رنا حمص', city: 'حمص' },
  ]);
  // For the reseller there is no second clinic of that name. Owner and city would reveal that a
  // namesake exists, so they must be missing. A search by email that leads to one clinic needs
  // them no more.
  const single = [{ id: own.organizationId, name: 'عيادة الأمل' }];
  expect(await search('الأمل', reseller)).toEqual(single);
  expect(await search(own.members.rana.email)).toEqual(single);
  // Only owners lead to clinics here; in the search for teams, all members do.
  expect(await search(own.members.lina.email)).toEqual([]);
  const { data } = await platformOwner.api.platform.teamMembers.searchClinics.query({ term: own.members.lina.email });
  expect(data).toEqual([{ orgId: own.organizationId, name: 'عيادة الأمل' }]);
});

it('lists all members of a team, also disabled ones', async () => {
  const { rows, store } = server.services;
  // The whole row is read first, so that writing it back changes nothing but `disabled_at`.
  const lina = rows.read('user_organization_associations', own.members.lina.memberId);
  const disabled_at = new Date().toISOString();
  store.transaction(() => rows.write('user_organization_associations', { ...lina, id: lina?.id ?? '', disabled_at }));
  const { data } = await reseller.api.platform.teamMembers.listMembers.query({ orgId: own.organizationId });
  expect(data).toHaveLength(3);
  // The names are null because `makeClinic` gives names to the owners only.
  expect(data).toContainEqual({
    membershipId: own.members.lina.memberId,
    userId: own.members.lina.userId,
    firstName: null,
    lastName: null,
    email: own.members.lina.email,
    phone: null,
    roles: ['assistant'],
    disabled: true,
  });
});

it('refuses lists, and finds nothing by name, for operators who may only look up whole contacts', async () => {
  const { userId, email } = own.members.rana;
  const { users } = support.api.platform;
  // A name gives an empty result and not an error, while the whole email of the same person finds
  // her. Listing everybody is refused outright.
  expect((await users.search.query({ term: 'رنا' })).data).toEqual([]);
  expect((await users.search.query({ term: email })).data).toMatchObject([{ userId, firstName: 'رنا' }]);
  await expect(users.list.query()).rejects.toMatchObject({ data: { code: 'FORBIDDEN' } });
  expect(await users.get.query({ userId })).toMatchObject({
    email,
    hasCompletedOnboarding: true,
    phoneConfirmedAt: null,
    codePhoneEndings: [],
  });
  expect(await users.get.query({ userId: support.userId })).toMatchObject({ codePhoneEndings: ['0000'] });

  // `read_all` lets this operator see all clinics, but brings neither the right to list them nor
  // to search by name. Being allowed to read a clinic must not be enough to browse them.
  const reader = await makeOperator(server, {
    roles: ['superadmin_support'],
    overrides: [{ on: 'organizations', action: 'read_all', effect: 'allow' }],
  });
  const { organizations } = reader.api.platform;
  expect((await organizations.search.query({ term: 'الأمل' })).data).toEqual([]);
  expect((await organizations.search.query({ term: email })).data).toHaveLength(1);
  // None of these filters names a certain clinic or owner: no filter at all, a range, and a
  // missing owner. Each would amount to a list, so each needs the right to list.
  for (const where of [
    [],
    [{ field: 'id', op: 'gt', value: '' }],
    [{ field: 'owner_user_id', op: 'eq', value: null }],
  ]) {
    await expect(organizations.list.query({ where } as never)).rejects.toMatchObject({ data: { code: 'FORBIDDEN' } });
  }
});

it.each([
  ['the clinics of an owner', 'owner_user_id', 'owner-77'],
  ['a clinic', 'id', 'clinic-77'],
])('finds %s among 5,000 sooner than it could read them all', async (_, field, value) => {
  const { sqlite } = server.services.store;
  // Counts from 1 to 5,000 and gives clinic n the owner n, so number 77 matches exactly one clinic
  // by either field. The test runs once per field; `or ignore` lets the second run meet the rows
  // of the first.
  sqlite.exec(`
    with recursive many (n) as (select 1 union all select n + 1 from many where n < 5000)
    insert or ignore into organizations (id, name, created_at) select 'clinic-' || n, 'عيادة ' || n, '2025' || n from many;
    with recursive many (n) as (select 1 union all select n + 1 from many where n < 5000)
    insert or ignore into user_organization_associations (id, organization_id, user_id, roles, created_at)
    select 'member-' || n, 'clinic-' || n, 'owner-' || n, '["owner"]', '2025' from many;
  `);
  const { organizations } = platformOwner.api.platform;
  const { found, all } = await shortestTimes({
    found: async () =>
      expect((await organizations.list.query({ where: [{ field, op: 'eq', value }] })).data).toHaveLength(1),
    all: () => sqlite.prepare(CLINICS_WITH_MEMBERS).all(),
  });
  // Compared with a full read on the same machine instead of a fixed limit. The call also carries
  // the cost of the request, so it can hardly win if the query goes through all rows.
  expect(found).toBeLessThan(all);
});
