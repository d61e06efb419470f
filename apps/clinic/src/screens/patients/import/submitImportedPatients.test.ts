/*
 * Runs the import against a test database and reads back what it wrote. Each test hands plain
 * contact data to `submit`, which adds ids and fixed options, and then checks the tables. The
 * cases cover how one contact becomes rows, the label shared by several imports, and the single
 * transaction that either holds everything or leaves nothing.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import type { ImportedContact } from './ImportedContact';
import { submitImportedPatients } from './submitImportedPatients';

const LABEL = 'استيراد من ملف Excel';
const [mobile, office, home] = ['+963944123456', '+963933765432', '+963112233445'] as [string, string, string];

let db: Awaited<ReturnType<typeof openTestDatabase>>['db'];
let powersync: Awaited<ReturnType<typeof openTestDatabase>>['powersync'];
beforeEach(async () => {
  ({ db, powersync } = await openTestDatabase());
});
afterEach(() => powersync.close());

type Data = ImportedContact['data'];
/**
 * The ids given here are not stored: every patient gets a new one from `createId`. The country
 * "SY" is what turns "0933765432" into "+963933765432".
 */
const submit = (contacts: readonly Data[], onProgress: (done: number) => void = () => {}) =>
  submitImportedPatients(
    db,
    contacts.map((data, index) => ({ id: `${index}`, data })),
    { organizationId: 'clinic', defaultCountry: 'SY', label: LABEL, onProgress },
  );
const patients = () => db.selectFrom('patient_profiles').selectAll().orderBy('first_name').execute();
const countRows = async () => {
  const tables = ['patient_profiles', 'patient_phone_numbers', 'patient_profile_label_associations'] as const;
  const counts = tables.map((table) =>
    db
      .selectFrom(table)
      .select(({ fn }) => fn.countAll<number>().as('n'))
      .executeTakeFirstOrThrow(),
  );
  return (await Promise.all(counts)).map(({ n }) => n);
};

it('stores all details of a contact', async () => {
  await submit([
    {
      firstName: 'ريما',
      lastName: 'الخطيب',
      email: ['rima@example.com', 'other@example.com'],
      adr: ['شارع بغداد\nدمشق', 'حلب'],
      note: 'لا تحب "التخدير"',
      dateOfBirth: '1990-03-05',
      gender: 'f',
      orgLocalId: ' ١٠٤٧ ',
      tel: ['٠٩٣٣ ٧٦٥ ٤٣٢', mobile, '0933765432', '011 2233445', 'الأم 12'],
    },
  ]);
  expect(await patients()).toMatchObject([
    {
      first_name: 'ريما',
      last_name: 'الخطيب',
      email: 'rima@example.com',
      address: 'شارع بغداد\nدمشق',
      note: 'لا تحب "التخدير"\n\nالعنوان: حلب\nالبريد الإلكتروني: other@example.com',
      date_of_birth: '1990-03-05',
      gender: 'f',
      org_local_id: '1047',
      organization_id: 'clinic',
      user_id: null,
      archived_at: null,
    },
  ]);
  // Five entries become four: the first, in Arabic digits, and the third are the same number. What
  // can't be read as a number is kept as typed, and the order of the contact stays.
  const numbers = await db.selectFrom('patient_phone_numbers').select('value').orderBy('order_key').execute();
  expect(numbers.map(({ value }) => value)).toEqual([office, mobile, home, 'الأم 12']);
});

it('leaves empty what a contact lacks, and takes no gender from foreign words', async () => {
  // The cast lets in what the type forbids but a contacts file may hold. "M" isn't turned into
  // "m".
  const foreign = [{ gender: 'M' }, { gender: { type: 'text' } }, { gender: '' }] as unknown as Data[];
  await submit([{ lastName: 'الخطيب', orgLocalId: '  ', email: [''], note: '' }, ...foreign]);
  const rows = await patients();
  expect(rows.map(({ first_name }) => first_name)).toEqual(Array(4).fill('(بلا اسم)'));
  expect(rows.map(({ gender }) => gender)).toEqual(Array(4).fill(null));
  expect(rows.find(({ last_name }) => last_name)).toMatchObject({ org_local_id: null, email: null, note: null });
  expect(await countRows()).toEqual([4, 0, 4]);
});

it('gives all imports of a day one label, and imports namesakes each time', async () => {
  await submit([{ firstName: 'سامي' }, { firstName: 'سامي' }]);
  await submit([{ firstName: 'سامي' }]);
  expect(await db.selectFrom('patient_profile_labels').selectAll().execute()).toMatchObject([
    { label: LABEL, created_by_system_for_purpose: 'contact_import', organization_id: 'clinic' },
  ]);
  // Namesakes are not merged, so 2 + 1 contacts make three patients, each with its own link to the
  // one label.
  expect(await countRows()).toEqual([3, 0, 3]);
});

it('stores thousands in one transaction, and reports its progress', async () => {
  const contacts = Array.from({ length: 3000 }, (_, index) => ({ firstName: `مريض ${index}`, tel: [mobile, office] }));
  const told: number[] = [];
  await submit(contacts, (done) => told.push(done));
  expect(await countRows()).toEqual([3000, 6000, 3000]);
  // At 2000 rows a statement, 3000 patients, 6000 numbers and 3000 links take 2 + 3 + 2 = 7
  // inserts, each with a report.
  expect(told.length).toBeGreaterThan(5);
  // Without duplicates and sorted, the list must still be the same: so the progress rises with
  // each report.
  expect(told).toEqual([...new Set(told)].sort((a, b) => a - b));
  const transactions = await powersync.getAll('SELECT DISTINCT tx_id FROM ps_crud');
  expect(transactions).toHaveLength(1);
});

it('stores nothing at all when it fails on the way', async () => {
  // The links are written last, so the failure comes when the label, the patient and the number
  // are already in the transaction.
  await powersync.execute(
    "CREATE TRIGGER full AFTER INSERT ON ps_data__patient_profile_label_associations BEGIN SELECT raise(ABORT, 'full'); END",
  );
  await expect(submit([{ firstName: 'ريما', tel: [mobile] }])).rejects.toThrow('full');
  expect(await countRows()).toEqual([0, 0, 0]);
  expect(await db.selectFrom('patient_profile_labels').selectAll().execute()).toEqual([]);
  // PowerSync queues local changes for the upload in `ps_crud`. The rollback must cover it too, or
  // the server would get patients that this device lacks.
  expect(await powersync.getAll('SELECT id FROM ps_crud')).toEqual([]);
});
