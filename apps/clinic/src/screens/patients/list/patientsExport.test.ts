/*
 * Runs the patients export from database to workbook. Before each case a new test database is
 * opened into the shared `system` and filled with two patients; `exportPatients` then fetches the
 * rows and builds the payload from that same database, and it is closed afterwards. The cases look
 * at the payload's cells, at the lines that name the filters, and at the finished workbook as the
 * import's own parser reads it.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { dbHelpers } from '#/library/data/dbHelpers';
import { configureFts } from '#/library/data/search/configureFts';
import { buildExportPayload } from '#/library/export/buildExportPayload';
import { renderXlsx } from '#/library/export/renderXlsx';
import type { PatientFilters } from '#/records/patients/list/patientFilters';
import { searchForExport } from '#/records/treatments/list/treatmentExport';
import { openTestDatabase } from '#test/openTestDatabase';
import { parseXlsxArrayBuffer } from '../import/spreadsheet/parseXlsxArrayBuffer';
import { fetchPatientsForExport } from './fetchPatientsForExport';
import { patientsExportConfig } from './patientsExportConfig';

const LABEL = { id: 'label', label: 'تقويم' };
let system: Awaited<ReturnType<typeof openTestDatabase>>;

beforeEach(async () => {
  system = await openTestDatabase();
  await configureFts(system);
  // Rana's date of birth is a day that February doesn't have, so its cell must come out empty,
  // while Sami's 28th stays. Her `created_at` is a day later than his, which puts her first under
  // `recentlyAdded`.
  const { powersync } = system;
  await powersync.execute(
    `INSERT INTO patient_profiles (id, organization_id, first_name, last_name, gender, date_of_birth, created_at) VALUES
      ('rana', 'clinic', 'رنا', 'الخطيب', 'f', '1990-02-31', '2026-01-02'), ('sami', 'clinic', 'سامي', null, 'm', '1990-02-28', '2026-01-01')`,
  );
  // Inserted against their `order_key`, so the expected '+1, +2' can't come from the order of
  // insertion.
  await powersync.execute(
    `INSERT INTO patient_phone_numbers (id, patient_profile_id, value, order_key) VALUES (uuid(), 'rana', '+2', 'b'), (uuid(), 'rana', '+1', 'a')`,
  );
  await powersync.execute('INSERT INTO patient_profile_labels (id, label) VALUES (?, ?)', [LABEL.id, LABEL.label]);
  await powersync.execute(
    `INSERT INTO patient_profile_label_associations (id, patient_profile_id, patient_profile_label_id) VALUES (uuid(), 'rana', 'label')`,
  );
  // The filter holds the id 'member', but the name stands in the profile of 'user': the two rows
  // together let the summary say ليلى حداد.
  await powersync.execute(`INSERT INTO user_organization_associations (id, user_id) VALUES ('member', 'user')`);
  await powersync.execute(
    `INSERT INTO user_profiles (id, user_id, first_name, last_name) VALUES (uuid(), 'user', 'ليلى', 'حداد')`,
  );
});
afterEach(() => system.powersync.close());

/**
 * The search term goes two ways: as typed into the query, and through `searchForExport` into the
 * filters that the summary describes. Both must get the same term, or the file would name a search
 * that its rows don't follow.
 */
const exportPatients = async (filters: PatientFilters, searchTerm = '') => {
  const rows = await fetchPatientsForExport({
    ...system,
    dialect: 'sqlite3',
    dbHelpers,
    filters,
    sort: 'recentlyAdded',
    weekStartsOn: 6,
    primaryCurrency: 'USD',
    bills: { memberId: null, own: true, others: true },
    organizationId: 'clinic',
    searchTerm,
  });
  return buildExportPayload({
    config: patientsExportConfig,
    rows,
    filters: { ...filters, search: searchForExport(searchTerm) },
    db: system.db,
    organizationId: 'clinic',
    organizationName: '',
    locale: 'ar-SY',
  });
};

it('exports the patients of the list, without dates that don’t exist', async () => {
  // A search of one space counts as no search: both patients come back.
  const { rows } = await exportPatients({ clear: true }, ' ');
  // The first cell is a running number, which is not among the columns of the config; the other
  // eight follow the config's order.
  expect(rows.map((cells) => cells.map(({ raw }) => raw))).toEqual([
    [1, 'رنا الخطيب', null, '+1, +2', null, 'أنثى', null, 'تقويم', '2026-01-02'],
    [2, 'سامي', null, '', '1990-02-28', 'ذكر', null, '', '2026-01-01'],
  ]);
  const found = await exportPatients({ clear: true }, 'سامي');
  expect(found.rows).toHaveLength(1);
  expect(found.filterSummary).toEqual(['البحث: «سامي»']);
  // A search without matches gives an empty list of rows, not an error.
  expect((await exportPatients({ clear: true }, 'نور')).rows).toEqual([]);
});

// Each case pairs filters with the exact lines expected, in order. `clear` adds no line, and
// `includeUnsetDob` inside an age range adds none either, whereas `unsetDob` beside age bands has
// a line of its own.
it.each<[PatientFilters, string[]]>([
  [{ clear: true }, []],
  [
    { overdue: true, ageBands: ['seniors'], unsetDob: true },
    ['ذمم مالية', 'العمر: كبار السن (فوق 64)', 'شامل تواريخ ميلاد غير محددة'],
  ],
  [{ ageRange: { min: 3, max: 9, includeUnsetDob: true } }, ['العمر: 3-9']],
  [
    { assignedToMemberIds: ['member'], labelIds: ['label'], gender: ['f', 'unset'] },
    ['الطبيب المعالج: ليلى حداد', 'الوسوم: تقويم', 'الجنس: أنثى، غير محدد'],
  ],
])('names the filters %j in the file', async (filters, lines) => {
  expect((await exportPatients(filters)).filterSummary).toEqual(lines);
});

it('writes a workbook from which another clinic can import its patients', async () => {
  // The export writes the full name into a single column, so the import has to split it again. The
  // missing last name and the impossible date both come back as undefined.
  const workbook = await renderXlsx(await exportPatients({ clear: true, gender: ['f', 'm'] }), 'ar-SY');
  const contacts = await parseXlsxArrayBuffer(workbook);
  expect(contacts.map(({ data }) => [data.firstName, data.lastName, data.dateOfBirth])).toEqual([
    ['رنا', 'الخطيب', undefined],
    ['سامي', undefined, '1990-02-28'],
  ]);
});
