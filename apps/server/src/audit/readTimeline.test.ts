/*
 * Checks the timeline and the lookup of single entries through the API, as members with different
 * rights see them. Each test makes a clinic of its own on one shared server, records changes
 * through a device or directly with `applyChange`, and compares what the members are told. Pages
 * run from the newest write to the oldest, but keep the order of recording within a write. Rights
 * count twice: the stored audience decides who gets an entry, and the reader's present rights
 * decide which columns and names are left in it.
 */
import { randomUUID } from 'node:crypto';
import type { AuditLogRow, AuditMetadataV2 } from '@quorvelane/domain/auditEntries';
import { type PermissionKey, permissionOf } from '@quorvelane/domain/permissions';
import type { TableName } from '@quorvelane/domain/tables';
import { afterAll, expect, it } from 'vitest';
import { stableId } from '../store/stableId.ts';
import { applyChange, applyChanges, type RowChange } from '../sync/applyChange.ts';
import { makeDevice } from '../test/makeDevice.ts';
import { startTestServer, type TestMember } from '../test/startTestServer.ts';

const server = await startTestServer();
afterAll(() => server.stop());
const { services } = server;

/** Lina and Karim are doctors, Huda helps; all of them may read the history. */
const makeClinic = async () => {
  const { organizationId, members } = await server.makeClinic({
    owner: ['owner'],
    lina: ['doctor'],
    karim: ['doctor'],
    huda: ['assistant'],
  });
  const clinic = { organization_id: organizationId };
  // Applied without an actor, and no list expected below holds an entry of it, so rights can
  // change in the middle of a test without disturbing the history.
  const override = ({ userId }: TestMember, effect: 'allow' | 'deny', ...rights: PermissionKey[]) => {
    for (const right of rights) {
      const row = { ...clinic, user_id: userId, ...permissionOf(right), effect };
      // The id follows from the member and the right, so a later override of the same right
      // replaces the earlier one. Tests rely on this when they deny, allow and deny again.
      applyChange(services, null, { table: 'permission_overrides', id: stableId(userId, right), row });
    }
  };
  for (const member of [members.lina, members.karim, members.huda]) override(member, 'allow', 'audit_logs.read');

  const device = makeDevice(() => services, members.owner.userId);
  // Everything passed in one call is sent together. Any answer but an empty list fails the test at
  // once, so that no later expectation rests on a change that did not arrive.
  const write = (...writes: Parameters<typeof device.send>) => expect(device.send(...writes)).toEqual([]);
  const add = (table: TableName, row: Record<string, unknown>): string => {
    const id = randomUUID();
    write(['insert', table, id, row]);
    return id;
  };
  const readPage = ({ api }: TestMember, cursor: string | null = null, limit = 100) =>
    api.audit.timeline.query({ organizationId, cursor, limit });
  const readAll = async (member: TestMember, limit = 100) => {
    const rows: AuditLogRow[] = [];
    let cursor: string | null = null;
    // The first request has no cursor, just as the end of the history gives none, so the check can
    // only come after a page was read.
    do {
      const page = await readPage(member, cursor, limit);
      rows.push(...page.rows);
      cursor = page.nextCursor;
    } while (cursor);
    return rows;
  };
  return { organizationId, clinic, members, override, device, write, add, readPage, readAll };
};

/**
 * An absent row gives undefined in spite of the type, so reading a field of the result then throws
 * and fails the test.
 */
const metadataOf = (row: AuditLogRow | undefined) => row?.metadata as AuditMetadataV2;
const summaryOf = (rows: readonly AuditLogRow[]) => rows.map((row) => `${row.operation} ${row.table_name}`);

/** Random ids hold such digits, too, but never by themselves. */
const PRICES = /(?<![\w-])777\d(?![\w-])/g;

// Every price has a last digit of its own, so a number that slips through tells which value it
// came from: 7771 is the first amount, 7772 the discount, 7773 the share, 7774 the payment.
it('tells no price to an assistant whose device has none, and everything to the owner', async () => {
  const { clinic, members, override, add, write, readAll } = await makeClinic();
  const { owner, lina, huda } = members;
  override(
    huda,
    'deny',
    'non_own_treatments.read_extra',
    ...(['read', 'add', 'write'] as const).map((action) => `non_own_transactions.${action}` as const),
  );
  const patient = add('patient_profiles', { ...clinic, first_name: 'سامر' });
  const price = { amount: 7771, currency: 'USD', assigned_organization_member_profit_share: 0.7773 };
  const treatment = add('treatments', {
    patient_profile_id: patient,
    assigned_organization_member_id: lina.memberId,
    ...price,
  });
  add('treatment_discounts', { treatment_id: treatment, type: 'absolute', value: 7772 });
  const payment = { ...clinic, kind: 'paid_by_patient_to_organization', amount: 7774, currency: 'USD' };
  add('transactions', { ...payment, patient_profile_id: patient, treatment_id: treatment });
  // Changes nothing that the assistant may see, so she is not told of the update at all. The next
  // one also adds a note, so she gets that entry, but with the note alone in its diff.
  write(['update', 'treatments', treatment, { amount: 7775, currency: 'USD' }]);
  write(['update', 'treatments', treatment, { amount: 7776, currency: 'USD', notes: 'تاج' }]);

  const told = await readAll(huda);
  expect(JSON.stringify(told)).not.toMatch(PRICES);
  // Six writes leave three entries: the discount, the payment and the update of the price alone
  // are absent.
  expect(summaryOf(told)).toEqual(['UPDATE treatments', 'INSERT treatments', 'INSERT patient_profiles']);
  expect(metadataOf(told[0]).diff).toEqual({ notes: { before: null, after: 'تاج' } });

  const all = await readAll(owner);
  // With its `g` flag the pattern returns all matched texts. The share 0.7773 counts as 7773,
  // since a point before the digits is allowed. At least these five must appear, which also proves
  // that the pattern finds prices where they are told.
  expect(JSON.stringify(all).match(PRICES)).toEqual(expect.arrayContaining(['7771', '7772', '7773', '7774', '7775']));
  // Asking for a single entry must agree with the timeline: the same content for what the
  // assistant was told, null for everything else the owner sees.
  for (const { id, table_name } of all) {
    const entry = await huda.api.audit.get.query({ organizationId: clinic.organization_id, auditLogId: id });
    expect(entry, table_name).toEqual(told.find((row) => row.id === id) ?? null);
  }
});

it("keeps a doctor's numbers from another one, also when a treatment changes hands", async () => {
  const { clinic, members, override, add, write, readAll } = await makeClinic();
  const { lina, karim } = members;
  // Without this right a doctor gets only treatments of their own, so the assigned doctor decides
  // who may read each entry.
  for (const doctor of [lina, karim]) override(doctor, 'deny', 'non_own_treatments.read_basic');
  const patient = add('patient_profiles', { ...clinic, first_name: 'سامر' });
  const own = { patient_profile_id: patient, assigned_organization_member_id: lina.memberId };
  const treatment = add('treatments', { ...own, amount: 500, currency: 'USD' });
  const note = add('treatment_notes', { treatment_id: treatment, body: 'ملاحظة لينا' });
  // Both updates go in one send. The treatment is handed over first, yet the update of the note
  // must stay hidden from the new doctor too: before the send the note belonged to the other one's
  // treatment.
  write(
    ['update', 'treatments', treatment, { assigned_organization_member_id: karim.memberId }],
    ['update', 'treatment_notes', note, { body: 'ملاحظة كريم' }],
  );
  // The treatment is the second doctor's before and after this change, so this is the first entry
  // told to him.
  write(['update', 'treatments', treatment, { notes: 'تابع كريم' }]);
  const ofTreatments = async (member: TestMember) =>
    (await readAll(member)).filter(({ table_name }) => table_name.startsWith('treatment'));

  // What was recorded while the treatment was hers stays readable after it changed hands, as the
  // audience is stored with the entry.
  expect(summaryOf(await ofTreatments(lina))).toEqual(['INSERT treatment_notes', 'INSERT treatments']);
  expect(summaryOf(await ofTreatments(karim))).toEqual(['UPDATE treatments']);
  // Two inserts and three updates. The two updates of the handover reach neither doctor, only the
  // owner.
  expect(await ofTreatments(members.owner)).toHaveLength(5);
});

it('leaves out the names of patients and treatments that the reader does not get', async () => {
  const { clinic, members, override, add, write, readAll } = await makeClinic();
  const { huda, lina } = members;
  const service = add('treatment_types', { ...clinic, name: 'زرعة' });
  const patient = add('patient_profiles', { ...clinic, first_name: 'سامر' });
  const doctor = { assigned_organization_member_id: lina.memberId };
  const treatment = add('treatments', { patient_profile_id: patient, treatment_type_id: service, ...doctor });
  const chair = add('chairs', { ...clinic, name: 'كرسي النافذة' });
  const times = { starts_at: '2026-01-01T10:00:00.000Z', ends_at: '2026-01-01T11:00:00.000Z' };
  const appointment = add('patient_appointments', {
    ...{ patient_profile_id: patient, treatment_id: treatment, assigned_chair_id: chair, status: 'scheduled' },
    ...{ ...doctor, ...times },
  });
  // Rows come newest first, so this finds the latest entry of the appointment: its insert at
  // first, its deletion at the end.
  const told = async () =>
    (await readAll(huda)).find(({ table_name }) => table_name === 'patient_appointments') as AuditLogRow;
  // All three names are told while the rights allow it. Without this check, the later absence of
  // names could also mean that they were never recorded.
  const whole = JSON.stringify(await told());
  for (const name of ['سامر', 'زرعة', 'كرسي النافذة']) expect(whole).toContain(name);

  // The entry itself stays the same and readable; only the names in it are filtered anew at each
  // reading. The chair keeps its name because neither right concerns it.
  override(huda, 'deny', 'patients.view', 'non_own_treatments.read_basic');
  const { related } = metadataOf(await told());
  expect(related).toEqual({ names: { [chair]: 'كرسي النافذة' } });
  // Once the appointment is gone, its names must stay hidden just the same. The last check makes
  // sure that the entry looked at was indeed the deletion.
  write(['delete', 'patient_appointments', appointment]);
  expect(JSON.stringify(await told())).not.toMatch(/سامر|زرعة/);
  expect(await told()).toMatchObject({ operation: 'DELETE' });
});

it('names what a row was moved from and to, as it was called that day', async () => {
  const { clinic, members, add, write, readPage } = await makeClinic();
  const newest = async () => metadataOf((await readPage(members.owner, null, 1)).rows[0]);
  // The chairs are added one after the other, and their ids come back in the order of the names.
  const [left, right] = ['الكرسي الأيسر', 'الكرسي الأيمن'].map((name) => add('chairs', { ...clinic, name })) as [
    string,
    string,
  ];
  const patient = add('patient_profiles', { ...clinic, first_name: 'سامر' });
  const appointment = add('patient_appointments', {
    ...{ patient_profile_id: patient, assigned_chair_id: left, status: 'scheduled' },
    ...{ starts_at: '2026-01-01T10:00:00.000Z', ends_at: '2026-01-01T11:00:00.000Z' },
  });
  write(['update', 'patient_appointments', appointment, { assigned_chair_id: right }]);
  // Renamed after the move, so a name looked up at reading time would be the new one. The entry of
  // the move must still tell the old one.
  write(['update', 'chairs', left, { name: 'كرسي آخر' }]);
  // The first row is the renaming, the second the move. Its diff names the left chair as before
  // and the right one as after, so both names are expected.
  const [, moved] = (await readPage(members.owner)).rows;
  expect(metadataOf(moved).related?.names).toEqual({ [left]: 'الكرسي الأيسر', [right]: 'الكرسي الأيمن' });

  // The rows that went with the category are told with its name, although it is gone.
  const category = add('lab_service_categories', { ...clinic, name: 'تيجان' });
  const lab = add('labs', { ...clinic, name: 'مخبر الشام' });
  add('lab_services', { ...clinic, lab_id: lab, category_id: category, name: 'زيركون' });
  expect((await newest()).related?.names).toEqual({ [lab]: 'مخبر الشام', [category]: 'تيجان' });
  write(['delete', 'lab_service_categories', category]);
  // Older updates are in the history too, but the newest comes first, so this is the lab service
  // that lost its category. The category's id is then found only in the diff.
  const cleared = (await readPage(members.owner)).rows.find(({ operation }) => operation === 'UPDATE');
  expect(cleared).toMatchObject({
    table_name: 'lab_services',
    metadata: { related: { names: { [category]: 'تيجان' } } },
  });
});

it('leaves out updates that nobody made by hand', async () => {
  const { clinic, members, add, write, readAll } = await makeClinic();
  const task = add('todos', { ...clinic, description: 'اتصال', order_key: 'a' });
  // Only the position in the list changes, which is no news even for the owner. The next update
  // moves the task as well, but also adds a note and is therefore told: three writes give two
  // entries.
  write(['update', 'todos', task, { order_key: 'b' }]);
  write(['update', 'todos', task, { order_key: 'c', notes: 'غدًا' }]);
  expect(summaryOf(await readAll(members.owner))).toEqual(['UPDATE todos', 'INSERT todos']);
});

it('pages through writes of any size without losing or repeating an entry', async () => {
  const { clinic, members, readPage, readAll } = await makeClinic();
  // A write is told with at most 200 of its entries. The sizes lie just below, at and just above
  // that, with single entries between them and one write far larger.
  const sizes = [1, 199, 200, 201, 1, 5000, 3];
  for (const [write, size] of sizes.entries()) {
    const changes = Array.from({ length: size }, (_, index) => {
      const row = { ...clinic, name: `${write}/${index}` };
      return { table: 'chairs', id: randomUUID(), row } as RowChange;
    });
    applyChanges(services, { userId: members.owner.userId, batchId: `batch ${write}` }, changes);
  }
  // Newest write first, each cut to its first 200 entries: 1 + 199 + 200 + 200 + 1 + 200 + 3 make
  // 804.
  const expected = sizes
    .map((size, write) => Array.from({ length: Math.min(size, 200) }, (_, index) => `${write}/${index}`))
    .toReversed()
    .flat();
  // Seven divides neither 200 nor most of the other sizes, so pages end in the middle of writes
  // and the cursor has to continue there.
  for (const limit of [100, 7]) {
    const rows = await readAll(members.owner, limit);
    expect(rows.map((row) => metadataOf(row).snapshot?.name)).toEqual(expected);
    expect(new Set(rows.map(({ id }) => id)).size).toBe(expected.length);
  }
  const first = await readPage(members.owner);
  // Of the 5000 entries 200 are told, and the remaining 4800 are only counted, under the id of
  // their batch.
  expect(first.passedOver).toEqual({ 'batch 5': 4800 });
  const second = await readPage(members.owner, first.nextCursor);
  // The first page holds 3 entries of the newest write and 97 of the large one, the second 100
  // more. The third takes the last 3, the single entry and 96 of batch 3, so the 4800 passed over
  // cost no pages.
  const third = await readPage(members.owner, second.nextCursor);
  expect(third.rows.map(({ batch_id }) => batch_id)).toContain('batch 3');
});

// Each text lists parts in the order of recording, as a batch and its size. Parts with the same
// batch belong to one write, which stands where its first part was recorded. In the first case the
// import has 150 + 20 + 300 = 470 entries and is told after both `two` and `one`.
it.each([
  ['while colleagues save', 'import 150, one 1, import 20, two 3, import 300'],
  ['while a colleague imports', 'import 90, other 250, import 250, other 10, import 1'],
  ['and ended much later', 'import 30, long 400, one 1, import 500, two 1'],
])('an import that came in parts is one entry, where it began: %s', async (_, parts) => {
  const { clinic, members, readPage } = await makeClinic();
  // The same batch ids return in every case. They don't mix, because the first entry of a write is
  // looked up by batch and clinic together.
  const written = new Map<string, string[]>();
  for (const part of parts.split(', ')) {
    const [batchId = '', size] = part.split(' ');
    const names = Array.from({ length: Number(size) }, () => randomUUID());
    const changes = names.map((name, index) => {
      // Rows of two tables alternate, so entries of a write must come back in the order of
      // recording even when different audiences read them.
      const table = index % 2 ? 'labs' : 'chairs';
      return { table, id: randomUUID(), row: { ...clinic, name } } as RowChange;
    });
    applyChanges(services, { userId: members.owner.userId, batchId }, changes);
    written.set(batchId, [...(written.get(batchId) ?? []), ...names]);
  }
  // A map keeps the place where a key was first set, also when its value is replaced. Reversed, it
  // gives the writes by their beginning, newest first, just as the timeline should.
  const writes = [...written].toReversed();
  const large = writes.filter(([, { length }]) => length > 200);
  for (const limit of [100, 7]) {
    const told: unknown[] = [];
    const passedOver = {};
    let cursor: string | null = null;
    do {
      const page = await readPage(members.owner, cursor, limit);
      told.push(...page.rows.map((row) => metadataOf(row).snapshot?.name));
      // A large write can spread over several pages that each report its count. The same batch
      // overwrites itself here, so a repeated count is not added up.
      Object.assign(passedOver, page.passedOver);
      cursor = page.nextCursor;
    } while (cursor);
    expect(told).toEqual(writes.flatMap(([, names]) => names.slice(0, 200)));
    expect(passedOver).toEqual(Object.fromEntries(large.map(([batchId, { length }]) => [batchId, length - 200])));
  }
});

it('loses and repeats nothing when rights change between two pages', async () => {
  const { clinic, members, override, readPage } = await makeClinic();
  const { owner, huda } = members;
  const applyAs = (batchId: string, changes: RowChange[]) =>
    applyChanges(services, { userId: owner.userId, batchId }, changes);
  const make = (table: TableName, count: number) =>
    Array.from({ length: count }, () => ({ table, id: randomUUID(), row: { ...clinic, name: 'أ' } }) as RowChange);
  applyAs('older', make('chairs', 5));
  // Patients lie between labs in one write, so that a page can end at an entry which the reader
  // may later not read.
  applyAs('newer', [...make('labs', 2), ...make('patient_profiles', 4), ...make('labs', 2)]);
  const readRest = async (cursor: string | null) => {
    const { rows } = await readPage(huda, cursor);
    return rows.map(({ batch_id, table_name }) => `${batch_id} ${table_name}`);
  };
  const chairs = Array.from({ length: 5 }, () => 'older chairs');

  // Five entries are the two labs and three of the four patients. One patient, two labs and the
  // older chairs remain.
  const { nextCursor } = await readPage(huda, null, 5);
  expect(await readRest(nextCursor)).toEqual(['newer patient_profiles', 'newer labs', 'newer labs', ...chairs]);
  // The cursor was given while patients were readable. It must still lead to the same place, with
  // only the last patient left out.
  override(huda, 'deny', 'patients.view');
  expect(await readRest(nextCursor)).toEqual(['newer labs', 'newer labs', ...chairs]);

  override(huda, 'allow', 'patients.view');
  applyAs('newest', make('patient_profiles', 4));
  // Stops after three of four patients in a write that holds nothing else. Once they are denied,
  // nothing of that write is readable, and reading has to go on with the next one from its start.
  const amongPatients = (await readPage(huda, null, 3)).nextCursor;
  override(huda, 'deny', 'patients.view');
  expect(await readRest(amongPatients)).toEqual([...Array.from({ length: 4 }, () => 'newer labs'), ...chairs]);
});

it('hides who refused an invitation, and its permissions from those who may read none', async () => {
  const { organizationId, members, override, readPage } = await makeClinic();
  const { owner, huda } = members;
  // The assistant may know the members but not their permissions, so she gets the invitations
  // without their `metadata` column.
  override(huda, 'allow', 'team_members.read');
  override(huda, 'deny', 'team_member_permissions.read');
  const invite = async (action: 'accept' | 'reject') => {
    const person = await server.makePerson();
    const { rows, store } = services;
    // Gives the invited person a name that differs from the one on the invitation, so the texts
    // below show which of the two was told.
    store.transaction(() => {
      const [profile] = rows.find('user_profiles', { user_id: person.userId });
      if (profile) rows.write('user_profiles', { ...profile, first_name: 'سلمى' });
    });
    await owner.api.invite.create.mutate({
      ...{ organizationId, role: 'assistant', name: 'الجارة', title: null, gender: null },
      ...{ metadata: { formValues: { patients: { archive: true } } }, contact: { kind: 'known', email: person.email } },
    });
    const [{ id } = { id: '' }] = await person.api.invite.listForMe.query();
    await person.api.invite.respond.mutate({ inviteId: id, action });
  };

  await invite('reject');
  // The owner sees that the invitation was refused, but only under the name written on it.
  const refused = (await readPage(owner)).rows;
  expect(summaryOf(refused)).toEqual(['UPDATE user_organization_invites', 'INSERT user_organization_invites']);
  expect(JSON.stringify(refused)).not.toContain('سلمى');
  await invite('accept');
  // JSON text has no raw line breaks, so the pattern can span entries. It needs the person's own
  // name, told now that an invitation was accepted, and after it the permission from an
  // invitation.
  expect(JSON.stringify((await readPage(owner)).rows)).toMatch(/سلمى.*archive/);
  const told = (await readPage(huda)).rows;
  expect(summaryOf(told)).toContain('UPDATE user_organization_invites');
  expect(JSON.stringify(told)).not.toContain('archive');
});

it('shows all other entries when one is broken', async () => {
  const { clinic, members, add, readPage } = await makeClinic();
  // Some of these are no JSON at all, others are JSON but no object, and the last are objects
  // whose fields have the wrong kind. The first two groups are told with null as their metadata.
  const nonsense = [
    '',
    '{"v":2,',
    'null',
    '7',
    '"text"',
    '[1]',
    '{}',
    '{"v":2,"snapshot":7,"diff":"x","related":[null]}',
  ];
  // Passes as an object, and so do its diff and names, but their contents are of the wrong kind.
  // It gets as far as the filtering of names, which must not throw either.
  nonsense.push('{"v":2,"diff":{"name":null},"related":{"patient":7,"treatment":"x","names":5,"memberNames":null}}');
  for (const metadata of nonsense) {
    add('chairs', { ...clinic, name: 'أ' });
    // Ids count up, so the highest one is the entry of the chair just added. This holds as long as
    // nothing else writes to the shared server meanwhile.
    services.store.sqlite
      .prepare('update audit_log set metadata = ? where id = (select max(id) from audit_log)')
      .run(metadata);
  }
  add('chairs', { ...clinic, name: 'ب' });
  // The owner and the assistant differ in their rights, and the broken entries must spoil the page
  // of neither.
  for (const member of [members.owner, members.huda]) {
    const { rows } = await readPage(member);
    expect(rows).toHaveLength(nonsense.length + 1);
    expect(metadataOf(rows[0]).snapshot?.name).toBe('ب');
  }
});

it('refuses cursors that are not of this clinic, and readers without the right', async () => {
  const [one, other] = [await makeClinic(), await makeClinic()];
  for (const { add, clinic } of [one, other]) {
    add('chairs', { ...clinic, name: 'أ' });
    add('chairs', { ...clinic, name: 'ب' });
  }
  // With two entries and a page of one there is more to read, so this is a real cursor, though of
  // the wrong clinic for the requests below.
  const { nextCursor } = await one.readPage(one.members.owner, null, 1);
  expect(nextCursor).not.toBeNull();
  // A cursor of another clinic gets the same answer as nonsense, so the code does not reveal that
  // it exists elsewhere.
  for (const cursor of [nextCursor, '', 'x', '1; drop table audit_log', '-1-0', '999999999999999-0']) {
    await expect(other.readPage(other.members.owner, cursor)).rejects.toMatchObject({ data: { code: 'BAD_REQUEST' } });
  }
  const [entry] = (await one.readPage(one.members.owner)).rows;
  const auditLogId = entry?.id ?? '';
  const { organizationId, members, override } = other;
  // An entry of another clinic is answered like one that does not exist, with null instead of an
  // error; the same goes for a member below.
  expect(await members.owner.api.audit.get.query({ organizationId, auditLogId })).toBeNull();
  const userOrgAssociationId = one.members.owner.memberId;
  expect(await members.owner.api.audit.userInfo.query({ organizationId, userOrgAssociationId })).toBeNull();

  // Replaces the permission that `makeClinic` gave her, since both overrides have the same id.
  override(members.huda, 'deny', 'audit_logs.read');
  // Functions instead of promises, so each request starts only when its refusal is awaited. One
  // reader belongs to the clinic without the right, the other is a stranger to it. The entry asked
  // for is of another clinic, yet the answer is FORBIDDEN and not null: the right comes first.
  for (const ask of [
    () => other.readPage(members.huda),
    () => other.readPage(one.members.owner),
    () => members.huda.api.audit.get.query({ organizationId, auditLogId }),
    () => members.huda.api.audit.userInfo.query({ organizationId, userOrgAssociationId: members.owner.memberId }),
  ]) {
    await expect(ask()).rejects.toMatchObject({ data: { code: 'FORBIDDEN' } });
  }
});
