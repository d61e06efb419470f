import { describe, syncedTableNames, type TableName } from '@quorvelane/domain/tables';
import { quote } from '../store/clinicTables.ts';
import { nameBeside } from './copiedNames.ts';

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
 * Rows that belong to no clinic, but are copied, too: without them, the clinic's own would name services and colleagues
 * by ids alone.
 */
const NAMES: Partial<Record<TableName, string>> = {
  user_profiles: 'user_id in (select user_id from user_organization_associations where organization_id = @clinic)',
  // Their translations come with them.
  treatment_types: `organization_id is null and id in (
    select treatment_type_id from treatment_type_organization_customizations where organization_id = @clinic
  )`,
};

/**
 * Statements that together find the ids of the clinic's rows. Indexes answer them: neither must a small clinic read
 * through the rows of all others, nor a large one fetch each row twice.
 */
const findOwn = (table: TableName): string[] => {
  const description = describe(table);
  const { clinicBy = [], columns } = description;
  const idsBy = (condition: string) => `select id from ${quote(table)} where ${condition}`;
  const found = clinicBy.map((column, index) => {
    const ids = idsBy(
      column === 'organization_id'
        ? 'organization_id = @clinic'
        : `${column} in (select id from ${ownIds(columns[column]?.to as TableName)})`,
    );
    if (index === 0) return ids;
    // An earlier column that leads to a clinic takes precedence.
    const before = clinicSql(table, 'row', { ...description, clinicBy: clinicBy.slice(0, index) });
    const rest = `${ids} except select id from ${ownIds(table)}`;
    return `select id from ${quote(table)} row where id in (${rest}) and ${before} is null`;
  });
  if (table === 'organizations') found.push(idsBy('id = @clinic'));
  if (NAMES[table]) found.push(idsBy(NAMES[table]));
  return found.map((ids) => `insert into ${ownIds(table)} ${ids}`);
};

/** Previews are for the lists on devices: no spreadsheet shows them, and they would be more than all the rest. */
const PREVIEW = 'thumbnail_base64';

const copied = syncedTableNames.filter((table) => {
  const { clinicBy, read } = describe(table);
  // What is for one user alone, such as private calendars, is no clinic's.
  return read !== 'user' && (clinicBy || table === 'organizations' || NAMES[table]);
});

const withParents = (table: TableName): TableName[] => [...parentsOf(table).flatMap(withParents), table];

/** What a copy consists of. The ids of a table's rows are found and kept before those of tables that refer to it. */
export const clinicTables = [...new Set(copied.flatMap(withParents))].map((table) => {
  const { columns } = describe(table);
  const shown = ['id', ...Object.keys(columns).filter((column) => !columns[column]?.withheld && column !== PREVIEW)];
  const read = shown.flatMap((column): [name: string, sql: string][] => {
    const name = nameBeside(table, column);
    return [[column, `row.${quote(column)}`], ...(name ? [name] : [])];
  });
  return {
    table,
    columns: read.map(([name]) => name),
    keepIds: `create table ${ownIds(table)} (id text primary key) without rowid`,
    findIds: findOwn(table),
    read: `select ${read.map(([, sql]) => sql).join(', ')} from ${ownIds(table)} own cross join ${quote(table)} row on row.id = own.id`,
  };
});
