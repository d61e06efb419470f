/*
 * Compares the columns that each copied table declares with the keys of its rules, so a column
 * without a rule fails by name.
 */
import { describe, tableNames } from '@quorvelane/domain/tables';
import { expect, it } from 'vitest';
import { columnRules } from './columnRules.ts';

it('says of every column what becomes of it in a copy', () => {
  const missing = tableNames.flatMap((table) => {
    const rules = columnRules[table];
    if (rules === 'left out') return [];
    return Object.keys(describe(table).columns).flatMap((name) => (name in rules ? [] : `${table}.${name}`));
  });
  expect(missing).toEqual([]);
});
