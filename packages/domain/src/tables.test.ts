/*
 * Checks the table descriptions for what their types leave open: column, table and permission
 * names are plain strings there, so a misspelled one would compile. A second test fixes the types
 * derived for stored rows.
 */
import { expect, expectTypeOf, it } from 'vitest';
import { allPermissions } from './permissions.ts';
import { describe, isTableName, type StoredRow, tableNames } from './tables.ts';

const rights = allPermissions.map(({ on, action }) => `${on}.${action}`);

it.each(tableNames)('%s names columns, tables and rights that exist, and leads to its clinic', (name) => {
  const { columns, indexes = {}, clinicBy = [], oneFor = [], datedBy, read } = describe(name);
  const named = [...Object.values(indexes).flat(), ...clinicBy, ...oneFor, ...(datedBy ? [datedBy] : [])];
  expect(Object.keys(columns)).toEqual(expect.arrayContaining(named));
  const parents = Object.values(columns).flatMap(({ to }) => to ?? []);
  expect(parents.filter((parent) => !isTableName(parent))).toEqual([]);
  // "organizations" ends the path and has no `clinicBy` itself, so it is named here. A column
  // without `to` falls back to an empty name and fails.
  const leadsOn = (parent = '') => parent === 'organizations' || (isTableName(parent) && !!describe(parent).clinicBy);
  expect(clinicBy.filter((column) => !leadsOn(columns[column]?.to))).toEqual([]);
  // Only permissions contain a dot; words such as "members" are skipped.
  if (read.includes('.')) expect(rights).toEqual(expect.arrayContaining(read.split('+')));
});

it('types the stored rows', () => {
  expectTypeOf<StoredRow<'treatment_other_currency_amounts'>['treatment_id']>().toEqualTypeOf<string | null>();
  expectTypeOf<StoredRow<'transactions'>['amount']>().toEqualTypeOf<number | null>();
  // Booleans are stored as 1 or 0, hence a number.
  expectTypeOf<StoredRow<'todos'>['due_is_all_day']>().toEqualTypeOf<number | null>();
  expectTypeOf<StoredRow<'wallets'>['id']>().toEqualTypeOf<string>();
});
