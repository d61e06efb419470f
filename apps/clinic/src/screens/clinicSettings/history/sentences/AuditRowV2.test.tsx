/*
 * Renders history entries in a test clinic and checks their text. One test builds a change of each
 * kind for each table in `clinicTables` from its column descriptions and looks for signs of a
 * broken sentence. Another feeds in values of the wrong type, and a table of cases fixes the exact
 * wording. They go through `read`, which shows the given entries together and returns their texts
 * in the same order. The clinic is opened once and shared, so what a test writes to its database
 * is still there for the next.
 */
import type { AuditLogRow, AuditMetadataV2, AuditValues } from '@quorvelane/domain/auditEntries';
import { Constants } from '@quorvelane/domain/enums';
import { type Column, describe as describeTable, syncedTableNames, type TableName } from '@quorvelane/domain/tables';
import { cleanup, screen } from '@testing-library/react';
import { afterAll, afterEach, beforeAll, expect, it } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { AuditRowV2 } from './AuditRowV2';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeAll(async () => {
  clinic = await openTestClinic();
});
// `screen` searches the whole document, so entries left from an earlier test would be read along
// with the new ones.
afterEach(cleanup);
afterAll(() => clinic.close());

/**
 * Both ids contain Latin letters, so one that is printed instead of a name fails the check for
 * `[a-z]` in the test of complete sentences.
 */
const ID = '6f1c0a9e-4d3b-4f7a-8c21-0a9e88bc41d2';
const OLD_ID = '88bc41d2-4d3b-4f7a-8c21-0a9e6f1c0a9e';
const OPERATIONS = ['INSERT', 'UPDATE', 'DELETE'] as const;
/** Only their changes reach a clinic's history. */
const clinicTables = syncedTableNames.filter((table) => describeTable(table).clinicBy);

/**
 * `metadata` is unknown so that tests can pass malformed values too.
 */
type Told = { table: string; operation: string; metadata: unknown; actorName?: string };

/** The text of each entry, without invisible direction marks. */
const read = async (entries: readonly Told[]): Promise<string[]> => {
  const rows = entries.map(({ table, operation, metadata, actorName }, index) => {
    // The cast lets a row go without the other columns of an `AuditLogRow`, and lets `metadata`
    // have any shape.
    const row = { id: String(index), table_name: table, operation, metadata } as AuditLogRow;
    return (
      <div key={row.id} data-testid="entry">
        <AuditRowV2 row={row} actorName={actorName} />
      </div>
    );
  });
  await clinic.show(<div>{rows}</div>);
  // The test id is on the wrapper, so an entry that renders nothing still yields an empty string
  // and the texts stay aligned with `entries`.
  return screen
    .getAllByTestId('entry')
    .map(({ textContent }) => (textContent ?? '').replace(/[\u200e\u200f\u2066-\u2069]/g, ''));
};

/**
 * Both ids have a name, the old and the new one, so that a changed reference can be told with
 * names on either side.
 */
const related = {
  patient: { id: ID, firstName: 'ليان', lastName: 'درويش', gender: 'female' },
  treatment: { id: ID, treatmentType: { name: 'تاج زيركون' } },
  memberNames: { [ID]: 'سامر عيد', [OLD_ID]: 'رنا الحلبي' },
  names: { [ID]: 'الجديد', [OLD_ID]: 'القديم' },
};

/** Something that a column may hold, before (0) or after (1) a change. */
const sample = ({ kind, values, to }: Column, turn: 0 | 1): unknown => {
  // A reference changes from `OLD_ID` to `ID`, which are the keys of the names in `related`.
  if (to) return [OLD_ID, ID][turn];
  const options: readonly string[] | undefined = values && Constants.public.Enums[values];
  // The remainder keeps the index in range: an enum with a single value gives the same text on
  // both turns.
  const text = options ? options[turn % options.length] : ['قبل', 'بعد'][turn];
  const samples: Partial<Record<Column['kind'], unknown>> = {
    list: [text],
    boolean: turn === 1,
    integer: turn + 1,
    real: turn + 1,
    instant: `2026-12-2${turn}T10:00:00.000Z`,
    date: `2026-12-2${turn}`,
    time: `1${turn}:00`,
    record: {},
    document: '{}',
  };
  // Kinds without a sample of their own, such as text, get the enum value or the Arabic word.
  return samples[kind] ?? text;
};

const rowOf = (table: TableName, turn: 0 | 1): AuditValues => {
  // Secret columns are left out of the sample rows, and so out of the snapshots and diffs built
  // from them.
  const columns = Object.entries(describeTable(table).columns).filter(([, { secret }]) => !secret);
  return { id: ID, ...Object.fromEntries(columns.map(([name, column]) => [name, sample(column, turn)])) };
};

const metadataOf = (table: TableName, operation: string): AuditMetadataV2 => {
  // The snapshot is the row as it stands after the change, so it holds the samples of turn 1.
  const [before, snapshot] = [rowOf(table, 0), rowOf(table, 1)];
  // Each field of the row gets a change, which makes an update exercise the labels and formats of
  // many columns at once. Inserts and deletes go without a diff.
  const diff = Object.fromEntries(
    Object.keys(snapshot).map((field) => [field, { before: before[field], after: snapshot[field] }]),
  );
  return { v: 2, snapshot, ...(operation === 'UPDATE' && { diff }), related };
};

it('describes every change of every table in complete Arabic sentences', async () => {
  const entries = clinicTables.flatMap((table) =>
    OPERATIONS.flatMap((operation): Told[] => {
      const metadata = metadataOf(table, operation);
      const told = { table, operation };
      // Each change is told with a named actor, without an actor, and with hardly any data. The
      // sentence has to stay whole when names, amounts and related records are absent.
      return [
        { ...told, actorName: 'سلمى خوري', metadata: { ...metadata, actor: { gender: 'female' } } },
        { ...told, metadata },
        // As sent to members who may not see prices and names.
        { ...told, metadata: { v: 2, snapshot: { id: ID }, diff: { notes: { before: 'قبل', after: 'بعد' } } } },
      ];
    }),
  );
  const faults = (await read(entries)).flatMap((text, index) => {
    // Screen readers say which words were removed and which were added.
    const plain = text.replace(/ (حُذف|أُضيف): /g, '').replace(/US\$|Google Drive/g, 'اسم');
    // A value that is missing from a sentence leaves traces: a double space, empty brackets or
    // quotation marks, a space before a colon or comma, or one of these at the end. Braces point
    // to a placeholder that was not filled in.
    const isWhole = plain !== '' && !/[{}]|\s{2}|\(\s*\)|«\s*»|[a-z]|undefined| [:،]|[:،]$/i.test(plain);
    // The index leads back to the entry because texts come in the order of `entries`, so a failure
    // names the table, the operation and the text.
    return isWhole ? [] : [`${entries[index]?.table} ${entries[index]?.operation}: ${text}`];
  });
  expect(faults).toEqual([]);
});

it('renders entries with values of any type', async () => {
  // A number, a text, a list holding null and a nested object stand in turn where another type is
  // expected.
  const odd: unknown[] = [7, 'abc', [null], { a: { b: 1 } }];
  const entries = clinicTables.flatMap((table) =>
    OPERATIONS.flatMap((operation) => [
      { table, operation, metadata: { v: 2 } },
      ...odd.map((value) => {
        // The names come from a sample row, so the odd values land in fields that the table has.
        const fields = Object.keys(rowOf(table, 1));
        // Here the metadata has its usual outline and the odd values sit inside it. Further below,
        // the snapshot, actor and related records are themselves odd: four variants for an update,
        // but just the nested object for an insert or a delete.
        const snapshot = Object.fromEntries(fields.map((field) => [field, value]));
        const diff = Object.fromEntries(fields.map((field) => [field, { before: value, after: 'xyz' }]));
        const names = { patient: value, treatment: value, treatmentType: { name: value }, memberNames: value };
        return { table, operation, metadata: { v: 2, snapshot, diff, actor: { gender: value }, related: names } };
      }),
      ...odd.slice(operation === 'UPDATE' ? 0 : 3).map((value) => ({
        table,
        operation,
        metadata: { v: 2, snapshot: value, diff: { amount: value, status: value }, actor: value, related: value },
      })),
    ]),
  );
  const texts = await read(entries);
  // Wrappers count even when empty, so this shows that rendering got through the entries without
  // an exception, not that each has a text.
  expect(texts).toHaveLength(entries.length);
  // An object that is put into a text as it is reads `[object Object]`.
  expect(texts.filter((text) => text.includes('[object'))).toEqual([]);
});

/**
 * The defaults for the cases below. The feminine actor decides the form of the verb, and the
 * patient and treatment supply the names.
 */
const female = { v: 2, actor: { gender: 'female' }, related };
const change = (before: unknown, after: unknown) => ({ before, after });
const SELMA = 'سلمى خوري';
const price = { amount: 650, currency: 'USD' };

// A case without a fifth value has Selma as its actor, while an empty string leaves the actor
// unnamed and the sentence opens with a verb alone. Labels and values of changed fields follow the
// sentence without a space, because `textContent` joins neighbouring elements directly. An amount
// may be a string: `600.00` to 650 reads as 600 US$ to 650 US$. If just the currency changes, the
// amount of the snapshot stands on both sides: 650 US$ to 650 €.
it.each<[string, string, object, string, string?]>([
  ['treatments', 'INSERT', { snapshot: price }, 'أضافت سلمى خوري معالجة تاج زيركون للمريضة ليان درويش بمبلغ 650 US$'],
  ['treatments', 'INSERT', { snapshot: {} }, 'أضافت سلمى خوري معالجة تاج زيركون للمريضة ليان درويش'],
  [
    'treatments',
    'UPDATE',
    { snapshot: price, diff: { amount: change('600.00', 650), notes: change('ستة أشهر', 'أربعة أشهر') } },
    'غيّرت سلمى خوري مبلغ تاج زيركون للمريضة ليان درويش من 600 US$ إلى 650 US$ملاحظات حُذف: ستة أُضيف: أربعة أشهر',
  ],
  [
    'treatments',
    'UPDATE',
    { snapshot: { amount: 650, currency: 'EUR' }, diff: { currency: change('USD', 'EUR') } },
    'غيّرت مبلغ تاج زيركون للمريضة ليان درويش من 650 US$ إلى 650 €',
    '',
  ],
  ['treatments', 'UPDATE', { diff: { updated_at: change(1, 2) } }, 'حفظت سلمى خوري معالجة دون أي تغيير'],
  ['chairs', 'INSERT', { snapshot: { name: ' النافذة ' } }, 'أضافت سلمى خوري الكرسي النافذة'],
  ['labs', 'DELETE', { snapshot: { name: 'مخبر النور' } }, 'حذفت سلمى خوري مخبر النور'],
  [
    'patient_profiles',
    'UPDATE',
    {
      snapshot: { first_name: 'كريم', gender: 'm' },
      diff: { archived_at: change(null, '2026-12-01T10:00:00Z'), first_name: change('كرم', 'كريم') },
    },
    'أرشفت سلمى خوري المريضة كريمالاسم الأولكرم ← كريم',
  ],
  ['patient_profiles', 'DELETE', { snapshot: { first_name: 'ليان' } }, 'حذفت المريضةَ ليان', ''],
  [
    'patient_appointments',
    'UPDATE',
    {
      snapshot: { starts_at: '2026-12-24T10:00:00Z' },
      diff: { status: change('scheduled', 'cancelled'), canceled_at: change(null, '2026-12-20T10:00:00Z') },
    },
    'ألغت سلمى خوري موعد المريضة ليان درويش يوم 24 كانون الأول 2026 في 10:00 ص',
  ],
  [
    'patient_appointments',
    'UPDATE',
    { diff: { status: change('cancelled', 'scheduled') } },
    'تراجعت سلمى خوري عن إلغاء موعد المريضة ليان درويش',
  ],
  [
    'patient_appointments',
    'UPDATE',
    {
      diff: { assigned_chair_id: change(OLD_ID, ID), treatment_id: change('unnamed', null) },
      related: { ...related, memberNames: {} },
    },
    'عدّلت سلمى خوري موعد المريضة ليان درويشالكرسيالقديم ← الجديد',
  ],
  [
    'lab_work_items',
    'UPDATE',
    {
      snapshot: { amount: 40, currency: 'USD' },
      diff: { status: change(null, 'completed'), completed_at: change(null, 1), amount: change(30, 40) },
    },
    'غيّرت سلمى خوري حالة العمل المخبري للمريضة ليان درويش إلى «منتهٍ»التكلفة30 US$ ← 40 US$',
  ],
  [
    'patient_documents',
    'INSERT',
    { snapshot: { name: 'photo-1798394604678.jpg' } },
    'أضافت سلمى خوري مستندًا إلى ملف المريضة ليان درويش',
  ],
  [
    'patient_documents',
    'INSERT',
    { snapshot: { name: 'صورة 12.bmp' } },
    'أضافت سلمى خوري المستند صورة 12 إلى ملف المريضة ليان درويش',
  ],
  [
    'form_template_versions',
    'INSERT',
    { snapshot: { form_template_id: ID }, related: { names: { [ID]: 'زيارة أولى' } } },
    'عدّلت سلمى خوري أسئلة النموذج زيارة أولى',
  ],
  [
    'treatment_type_steps',
    'INSERT',
    { snapshot: { name: 'أخذ الطبعة' } },
    'أضافت سلمى خوري الخطوة أخذ الطبعة إلى خدمة تاج زيركون',
  ],
  [
    'payment_groups',
    'UPDATE',
    { snapshot: { kind: 'patient_payment' }, diff: { notes: change(null, 'نقدًا') } },
    'عدّلت سلمى خوري دفعة من المريضة ليان درويشملاحظاتلا يوجد ← نقدًا',
  ],
  [
    'files',
    'UPDATE',
    { snapshot: { collection: 'profile_picture' }, diff: { deleted_at: change(null, '2026-12-01') } },
    'حذفت سلمى خوري صورة شخصية',
  ],
  [
    'treatment_type_organization_customizations',
    'UPDATE',
    { snapshot: { name: 'تبييض', amount: 150, currency: 'USD' }, diff: { amount: change(120, 150) } },
    'عدّلت سلمى خوري الخدمة تبييضالسعر120 US$ ← 150 US$',
  ],
  [
    'transactions',
    'INSERT',
    { snapshot: { kind: 'paid_by_patient_to_organization', ...price } },
    'سجّلت سلمى خوري دفعة من المريضة ليان درويش بمبلغ 650 US$',
  ],
  [
    'transactions',
    'DELETE',
    { snapshot: { kind: 'paid_by_organization_as_expense', ...price }, related: {} },
    'حذفت سلمى خوري نفقة بمبلغ 650 US$',
  ],
  [
    'transactions',
    'UPDATE',
    {
      snapshot: { kind: 'paid_by_patient_to_organization', preferred_display_currency: 'EUR', ...price },
      diff: { wallet_id: change(null, ID) },
      related: { ...related, memberNames: {} },
    },
    'عدّلت سلمى خوري دفعة من المريضة ليان درويشالمحفظةمحفظة يورو ← الجديد',
  ],
  [
    'permission_overrides',
    'INSERT',
    { snapshot: { user_id: ID, on: 'audit_logs', action: 'read', effect: 'allow' } },
    'أُعطي العضو سامر عيد صلاحية: سِجلّ التغييرات – الاطّلاع',
    '',
  ],
  [
    'treatment_discounts',
    'INSERT',
    { snapshot: { type: 'ratio', value: 10 } },
    'أضافت سلمى خوري خصمًا (10%) على معالجة تاج زيركون للمريضة ليان درويش',
  ],
  [
    'user_organization_associations',
    'UPDATE',
    { snapshot: { id: ID }, diff: { roles: change(['doctor'], ['doctor', 'admin']) } },
    'غيّرت سلمى خوري دور العضو سامر عيدالدور أُضيف: مدير',
  ],
])('says of %s, %s, %j: %s', async (table, operation, metadata, sentence, actorName = SELMA) => {
  // A key of the case replaces the default as a whole: `related: {}` leaves no patient to name,
  // and an empty `memberNames` needs the other related records spread in again.
  const [text] = await read([{ table, operation, metadata: { ...female, ...metadata }, actorName }]);
  // Runs of white space count as one plain space, also where a non-breaking one was printed.
  // Nothing is trimmed, so a space at either end would fail.
  expect(text?.replace(/\s+/g, ' ')).toBe(sentence);
});

it.each([
  ['uns', ['3', '14']],
  ['palmer', ['6\u0332⌋', '⌊6\u0332']],
] as const)('numbers teeth as the clinic does: %s', async (tooth_numbering_system, [before, after]) => {
  // The database outlives each case, so the preferences of the case before have to go first.
  await clinic.db.deleteFrom('organization_preferences').execute();
  await clinic.insert('organization_preferences', { id: 'own', organization_id: 'clinic', tooth_numbering_system });
  const table = 'treatment_tooth_associations';
  const moved = {
    v: 2,
    snapshot: { tooth_id: 'Tooth26' },
    diff: { tooth_id: { before: 'Tooth16', after: 'Tooth26' } },
  };
  const [text] = await read([{ table, operation: 'UPDATE', metadata: moved }]);
  // The stored names have the numbers 16 and 26, which are 3 and 14 in the universal system. In
  // Palmer notation both are a 6, and the side of the bracket tells them apart.
  expect([before, after].map((number) => text?.includes(number))).toEqual([true, true]);
  // Finding the right numbers does not rule out that the stored ones are printed as well.
  expect(text).not.toMatch(/16|26/);
});
