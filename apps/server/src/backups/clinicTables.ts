import { describe, syncedTableNames, type TableName } from '@quorvelane/domain/tables';
import { quote } from '../store/clinicTables.ts';

const parentsOf = (table: TableName) => {
  const { clinicBy = [], columns } = describe(table);
  return clinicBy.filter((column) => column !== 'organization_id').map((column) => columns[column]?.to as TableName);
};

/** The clinic of a row in SQL, found as `clinicOf` finds it. */
const clinicSql = (table: TableName, row: string, { clinicBy = [], columns } = describe(table)): string => {
  const clinics = clinicBy.map((column) => {
    if (column === 'organization_id') return `${row}.organization_id`;
    const parent = columns[column]?.to as TableName;
    const parentRow = `${row}_${column}`;
    return `(select ${clinicSql(parent, parentRow)} from ${quote(parent)} ${parentRow} where ${parentRow}.id = ${row}.${column})`;
  });
  return clinics.length > 1 ? `coalesce(${clinics.join(', ')})` : String(clinics[0]);
};

const ownIds = (table: TableName) => `temp.${quote(`own_${table}`)}`;

/**
 * Conditions that together find each of the clinic's rows once. Each has an index: a small clinic must not read
 * through the rows of all others.
 */
const ownRows = (table: TableName): string[] => {
  if (table === 'organizations') return ['row.id = @clinic'];
  const description = describe(table);
  const { clinicBy = [], columns } = description;
  return clinicBy.map((column, index) => {
    const isHere =
      column === 'organization_id'
        ? 'row.organization_id = @clinic'
        : `row.${column} in (select id from ${ownIds(columns[column]?.to as TableName)})`;
    const before = clinicBy.slice(0, index);
    // What an earlier column says holds.
    return before.length > 0
      ? `${isHere} and ${clinicSql(table, 'row', { ...description, clinicBy: before })} is null`
      : isHere;
  });
};

const ownServices =
  'select treatment_type_id from treatment_type_organization_customizations where organization_id = @clinic';

/** Rows of nobody's or of people, without which the clinic's own would name services and colleagues by ids alone. */
const NAMES: Partial<Record<TableName, string>> = {
  user_profiles: 'row.user_id in (select user_id from user_organization_associations where organization_id = @clinic)',
  treatment_types: `row.organization_id is null and row.id in (${ownServices})`,
  treatment_types_translations: `row.organization_id is null and row.treatment_type_id in (${ownServices})`,
};

const select = (table: TableName, columns: readonly string[], conditions: readonly string[]) => {
  const names = columns.map((column) => `row.${quote(column)}`).join(', ');
  return conditions
    .map((condition) => `select ${names} from ${quote(table)} row where ${condition}`)
    .join(' union all ');
};

const copied = syncedTableNames.filter((table) => {
  const { clinicBy, read } = describe(table);
  // What is for one user alone, such as private calendars, is no clinic's.
  return read !== 'user' && (clinicBy || table === 'organizations' || NAMES[table]);
});

/** For the device's lists alone: no spreadsheet shows them, and they would be more than all the rest. */
const PREVIEW = 'thumbnail_base64';

/** What a copy consists of. */
export const clinicTables = copied.map((table) => {
  const { columns } = describe(table);
  const shown = ['id', ...Object.keys(columns).filter((column) => !columns[column]?.withheld && column !== PREVIEW)];
  const conditions = [...ownRows(table), ...(NAMES[table] ? [NAMES[table]] : [])];
  return { table, columns: shown, sql: select(table, shown, conditions) };
});

const withParents = (table: TableName): TableName[] => [...parentsOf(table).flatMap(withParents), table];

/** The ids by which other rows belong to the clinic, kept for the connection; in this order. */
export const ownIdTables = [...new Set(copied.flatMap((table) => parentsOf(table).flatMap(withParents)))].map(
  (table) => ({
    create: `create table ${ownIds(table)} (id text primary key) without rowid`,
    fill: `insert into ${ownIds(table)} ${select(table, ['id'], ownRows(table))}`,
  }),
);
