/*
 * Checks who finds which clinics in the operators' directory, how assignments change that, and how
 * search and paging behave among 5,000 clinics. One server serves the whole run, with an owner, a
 * reseller, a support operator and one clinic opened by the reseller; the rest is filler written
 * straight in SQL. The tests build on that shared state, so those that assign the support operator
 * take the assignment back before they end.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { clinicOpeningsOf } from '../../onboarding/clinicOpenings.ts';
import { banUser, unbanUser } from '../../operators/bans.ts';
import { setPlatformOverride, setPlatformRoles } from '../../operators/platformGrants.ts';
import { platformHistoryOf } from '../../operators/platformHistory.ts';
import { makeOperator } from '../../test/makeOperator.ts';
import { shortestTimes } from '../../test/shortestTimes.ts';
import { startTestServer, type TestPerson, type TestServer } from '../../test/startTestServer.ts';

const CLINICS = 5000;
const PAGE = 50;
const reason = 'متابعة العيادة بعد التسجيل الذاتي';

let server: TestServer;
let owner: TestPerson;
let reseller: TestPerson;
let support: TestPerson;
let clinic: Awaited<ReturnType<typeof makeClinic>>;

/**
 * Needs `reseller` to exist already, as it records that operator as the one who opened the clinic.
 * That record is what lets the reseller see it without an assignment.
 */
const makeClinic = async (name: string) => {
  const made = await server.makeClinic({ rana: ['owner'], lina: ['assistant'] });
  const { organizationId, members } = made;
  const { rows, store } = server.services;
  store.transaction(() => {
    // Copies the stored row and changes only the name, so the other columns stay as makeClinic
    // left them.
    rows.write('organizations', { ...rows.read('organizations', organizationId), id: organizationId, name });
    const [profile] = rows.find('user_profiles', { user_id: members.rana.userId });
    if (profile) rows.write('user_profiles', { ...profile, first_name: 'رنا', last_name: 'الحلبي' });
    clinicOpeningsOf(store).add({
      organization_id: organizationId,
      onboarded_by: reseller.userId,
      created_by: members.rana.userId,
      opened_at: new Date().toISOString(),
    });
  });
  return made;
};

/**
 * The input is spread after the limit, so a test can ask for one clinic or a term and still get a
 * page of 50.
 */
const directory = async ({ api }: TestPerson, input: { term?: string; organizationId?: string } = {}) =>
  (await api.platform.organizations.directory.query({ limit: PAGE, ...input })).data;
const idsOf = async (operator: TestPerson, input?: Parameters<typeof directory>[1]) =>
  (await directory(operator, input)).map(({ id }) => id);
/**
 * Without a message the spread adds nothing, and only the error code is compared.
 */
const refusal = (code: string, message?: string) => ({ ...(message && { message }), data: { code } });
const assignments = () => owner.api.platform.clinicAssignments;
const assignmentOf = (operator: TestPerson, organizationId = clinic.organizationId) => ({
  organizationId,
  operatorId: operator.userId,
  reason,
});

beforeAll(async () => {
  server = await startTestServer();
  owner = await makeOperator(server);
  reseller = await makeOperator(server, { roles: ['superadmin_reseller'] });
  support = await makeOperator(server, { roles: ['superadmin_support'] });
  clinic = await makeClinic('عيادة ١٠٠% ابتسامة');
  const { sqlite } = server.services.store;
  // Filler rows 1 to 5,000, written past the server's own code, so the folded names that search
  // uses have to be inserted as well. Memberships run to 20,000: integer division puts four
  // neighbours in a clinic, while the remainder gives each person four memberships lying 5,000
  // apart. Person 77 gets rows 76, 5076, 10076 and 15076, and so clinics 20, 1270, 2520 and 3770.
  // A row number divisible by 4 makes an owner, any other a doctor.
  sqlite.exec(`
    with recursive many (n) as (select 1 union all select n + 1 from many where n < ${CLINICS})
    insert into organizations (id, name, simulation, created_at)
    select 'clinic-' || n, 'عيادة ' || n, 'demo', '2025-' || printf('%05d', n) from many;
    with recursive many (n) as (select 1 union all select n + 1 from many where n < ${CLINICS})
    insert into folded_names select 'clinic-' || n, 'عياده ' || n from many;
    with recursive many (n) as (select 1 union all select n + 1 from many where n < ${CLINICS})
    insert into accounts (id, email, phone, created_at, updated_at)
    select 'person-' || n, 'person' || n || '@clinic.test', '9639' || printf('%08d', n), '2025', '2025' from many;
    with recursive many (n) as (select 1 union all select n + 1 from many where n < ${CLINICS} * 4)
    insert into user_organization_associations (id, organization_id, user_id, roles, created_at)
    select 'member-' || n, 'clinic-' || (n / 4 + 1), 'person-' || (n % ${CLINICS} + 1), iif(n % 4, '["doctor"]', '["owner"]'), '2025'
    from many;
  `);
});
afterAll(() => server.stop());

it('shows a clinic to whoever opened it and to whom it is assigned, and tells only who sees all who opened it', async () => {
  const { organizationId } = clinic;
  const shown = {
    id: organizationId,
    name: 'عيادة ١٠٠% ابتسامة',
    simulation: null,
    owner: { name: 'رنا الحلبي' },
    onboardedBy: null,
  };
  // The reseller opened this clinic but reads null in onboardedBy. The owner, who sees all, gets
  // an object whose name is null, as the reseller has no name: "not told" and "nameless" are
  // different answers.
  expect(await directory(reseller)).toEqual([shown]);
  expect(await directory(support)).toEqual([]);
  expect(await directory(owner, { organizationId })).toEqual([{ ...shown, onboardedBy: { name: null } }]);

  await assignments().assign.mutate(assignmentOf(support));
  // A second assignment with another reason is accepted but changes nothing; the history below has
  // one assign entry, with the first reason.
  await assignments().assign.mutate({ ...assignmentOf(support), reason: 'مرّة أخرى' });
  expect(await directory(support)).toEqual([shown]);
  const { assigned, available } = await assignments().forClinic.query({ organizationId });
  expect(assigned).toEqual([
    { userId: support.userId, name: null, email: support.email, roles: ['superadmin_support'] },
  ]);
  // The order matters: the owner sees all clinics and so comes last, and the support operator is
  // left out as already assigned.
  expect(available.map(({ userId }) => userId)).toEqual([reseller.userId, owner.userId]);
  // An assigned operator may see who else is, but is offered no candidates, lacking the right to
  // assign.
  const seen = await support.api.platform.clinicAssignments.forClinic.query({ organizationId });
  expect(seen).toEqual({ assigned, available: [] });

  await assignments().unassign.mutate(assignmentOf(support));
  await expect(assignments().unassign.mutate(assignmentOf(support))).rejects.toMatchObject(
    refusal('NOT_FOUND', 'assignment_not_found'),
  );
  // Newest first, and exactly two entries: neither the repeated assign nor the refused unassign
  // left a trace.
  const events = platformHistoryOf(server.services.store).about(organizationId);
  expect(events).toMatchObject(
    ['clinicAssignments.unassign', 'clinicAssignments.assign'].map((action) => ({
      action,
      actor_id: owner.userId,
      reason,
      details: { operatorId: support.userId },
    })),
  );
});

it('answers for a clinic that is no longer assigned as for one that does not exist', async () => {
  // Puts one clinic id to five procedures as the support operator. allSettled keeps a refusal from
  // hiding the other answers, and a refusal becomes text, so its wording is compared too.
  const ask = async (organizationId: string) => {
    const { clinicAssignments, organizations, teamMembers } = support.api.platform;
    const answers = await Promise.allSettled([
      directory(support, { organizationId }),
      organizations.list.query({ where: [{ field: 'id', op: 'eq', value: organizationId }] }),
      organizations.activeBans.query({ organizationIds: [organizationId] }),
      clinicAssignments.forClinic.query({ organizationId }),
      teamMembers.listMembers.query({ orgId: organizationId }),
    ]);
    return answers.map((answer) => (answer.status === 'fulfilled' ? answer.value : String(answer.reason)));
  };
  const toNobody = await ask(randomUUID());
  await assignments().assign.mutate(assignmentOf(support));
  // While the clinic is assigned the answers must differ from those for a random id; otherwise
  // their equality after the unassign would prove nothing.
  for (const [index, answer] of (await ask(clinic.organizationId)).entries()) {
    // No ban is what there is to tell of both.
    if (index !== 2) expect(answer).not.toEqual(toNobody[index]);
  }
  await assignments().unassign.mutate(assignmentOf(support));
  expect(await ask(clinic.organizationId)).toEqual(toNobody);
});

it('assigns clinics only to operators, and gives none back to whoever was dismissed meanwhile', async () => {
  const { services } = server;
  const { organizationId, members } = clinic;
  await expect(assignments().assign.mutate(assignmentOf(members.lina))).rejects.toMatchObject(
    refusal('BAD_REQUEST', 'operator_not_platform_admin'),
  );
  await expect(assignments().assign.mutate(assignmentOf(support, randomUUID()))).rejects.toMatchObject(
    refusal('NOT_FOUND'),
  );
  // Seeing a clinic does not bring the right to assign it: the reseller opened this one and is
  // still refused.
  await expect(reseller.api.platform.clinicAssignments.assign.mutate(assignmentOf(support))).rejects.toMatchObject(
    refusal('FORBIDDEN'),
  );

  const operator = await makeOperator(server, { roles: ['superadmin_support'] });
  const isOffered = async () =>
    (await assignments().forClinic.query({ organizationId })).available.some(
      ({ userId }) => userId === operator.userId,
    );
  const decision = { actorId: owner.userId, note: '' };
  expect(await isOffered()).toBe(true);
  // A ban takes the operator off the list of candidates although the roles remain.
  banUser(services, operator.userId, { ...decision, reason: 'payment_fraud' });
  expect(await isOffered()).toBe(false);
  unbanUser(services, operator.userId, decision);

  await assignments().assign.mutate(assignmentOf(operator));
  expect(await idsOf(operator)).toEqual([organizationId]);
  // Taking away the last role dismisses the operator while the assignment is in place. The single
  // read right given next lets the directory answer again, but with no clinics, so the assignment
  // went with the role.
  setPlatformRoles(services, operator.userId, []);
  await expect(directory(operator)).rejects.toMatchObject(refusal('FORBIDDEN'));
  const read = { on: 'organizations', action: 'read' } as const;
  setPlatformOverride(services, operator.userId, { ...read, effect: 'allow' });
  expect(await idsOf(operator)).toEqual([]);
  // An exception alone makes an operator, too.
  await assignments().assign.mutate(assignmentOf(operator));
  // The same again for someone who was an operator through an exception only: once it is removed,
  // a new role does not bring the old assignment back.
  setPlatformOverride(services, operator.userId, { ...read, effect: null });
  setPlatformRoles(services, operator.userId, ['superadmin_support']);
  expect(await idsOf(operator)).toEqual([]);
});

it('finds clinics by their names as text, and by the whole address or number of a member', async () => {
  const { organizationId, members } = clinic;
  // The percent sign must match as a character, for as a wildcard it would find every clinic. The
  // others show that spaces around the term, Western against Arabic digits, the spelling of the
  // last letter and capitals in an address make no difference. The support operator finds nothing
  // by any of them, so searching does not widen what an operator sees.
  for (const term of ['%', ' 100% ', 'ابتسامه', members.lina.email.toUpperCase()]) {
    expect(await idsOf(owner, { term }), term).toEqual([organizationId]);
    expect(await idsOf(reseller, { term }), term).toEqual([organizationId]);
    expect(await idsOf(support, { term }), term).toEqual([]);
  }
  // The national form of person 77's number, stored as 963900000077, leads to that person's four
  // clinics.
  expect(await idsOf(owner, { term: '0900000077' })).toHaveLength(4);
  // An underscore, part of an address, part of a number and a piece of SQL are all plain text that
  // matches nothing.
  for (const term of ['_', 'person77', '90000007', "' or 1=1 --"])
    expect(await idsOf(owner, { term }), term).toEqual([]);
  // Whoever may search people by their names finds their clinics so.
  const search = async ({ api }: TestPerson, term: string) =>
    (await api.platform.teamMembers.searchClinics.query({ term })).data.map(({ orgId }) => orgId);
  // The owner finds the clinic by its owner's name. The reseller does not, though the clinic's own
  // name works for both.
  expect(await search(owner, 'رنا الحلبي')).toEqual([organizationId]);
  expect(await search(reseller, 'رنا الحلبي')).toEqual([]);
  expect(await search(reseller, 'ابتسامة')).toEqual([organizationId]);
});

it('lists every clinic once, page by page', async () => {
  const seen = new Set<string>();
  // 5,001 clinics make 50 full pages and a last one with a single clinic, and that short page ends
  // the loop.
  for (let offset = 0; ; offset += 100) {
    const { data } = await owner.api.platform.organizations.directory.query({ limit: 100, offset });
    for (const { id } of data) seen.add(id);
    if (data.length < 100) break;
  }
  // The filler plus the one made by makeClinic. A clinic shown on two pages would push another out
  // and leave the set too small.
  expect(seen.size).toBe(CLINICS + 1);
});

// The offset of 4,950 leaves 51 clinics, enough for a full page of 50, and the number is person
// 77's again, now in its international form.
it.each([
  ['the first page', {}, PAGE],
  ['the last page', { offset: CLINICS - PAGE }, PAGE],
  ["a member's clinics by number", { term: '+963900000077' }, 4],
  ['a name that many have', { term: 'عيادة' }, PAGE],
])('reads %s of 5,000 clinics sooner than it could read their members', async (_, input, length) => {
  const { sqlite } = server.services.store;
  // The yardstick is reading all the memberships on the same machine, so no fixed number of
  // milliseconds is needed. A directory that went through every member to fill one page would be
  // about as slow and fail.
  const { page, all } = await shortestTimes({
    page: async () => {
      const { data } = await owner.api.platform.organizations.directory.query({ limit: PAGE, ...input });
      // Guards the measurement: a quick but empty or short answer must not count as a fast one.
      expect(data).toHaveLength(length);
    },
    all: () => sqlite.prepare('select * from user_organization_associations').all(),
  });
  expect(page).toBeLessThan(all);
});
