/*
 * Checks both directions between wire values and stored values with tables of cases. toStored
 * turns what a device sends into a string, a number or null, or gives undefined when the column
 * can't hold it; fromStored turns the stored form back into a value. A case names a full column or
 * just its kind, and a bare kind is wrapped into a column without allowed values.
 */
import { describe, expect, it } from 'vitest';
import type { Column } from './tables.ts';
import { fromStored, type StoredValue, toStored } from './upload.ts';

/**
 * Items are checked against this enum, so one unknown item such as 'king' refuses the whole list.
 */
const roles: Column = { kind: 'list', values: 'user_organization_roles' };
const currency: Column = { kind: 'text', values: 'Currency' };

describe('what a device sends', () => {
  it.each<[Column | Column['kind'], unknown, StoredValue]>([
    ['text', 'ليان', 'ليان'],
    ['text', null, null],
    ['text', undefined, null],
    [currency, 'SYP_adjusted2026', 'SYP_adjusted2026'],
    ['integer', 0, 0],
    ['real', 12.5, 12.5],
    ['boolean', true, 1],
    ['boolean', 0, 0],
    [roles, ['owner', 'doctor'], '["owner","doctor"]'],
    [roles, ' [ "owner" ] ', '["owner"]'],
    ['record', { formValues: {} }, '{"formValues":{}}'],
    ['document', '{ "item": [] }', '{ "item": [] }'],
    ['date', '2024-02-29', '2024-02-29'],
    ['time', '09:30:00', '09:30:00'],
    ['time', '09:30', '09:30:00'],
    // Instants are compared as texts, so each has only one.
    ['instant', '2026-03-01T07:30:00.000Z', '2026-03-01T07:30:00.000Z'],
    ['instant', '2026-03-01T07:30:00Z', '2026-03-01T07:30:00.000Z'],
    ['instant', '2026-03-01 10:30:00+03', '2026-03-01T07:30:00.000Z'],
    ['instant', '2026-03-01T10:30:00.123456+0330', '2026-03-01T07:00:00.123Z'],
    ['instant', '2026-03-01T07:30', '2026-03-01T07:30:00.000Z'],
  ])('%j: %j is stored as %j', (column, sent, stored) => {
    expect(toStored(typeof column === 'string' ? { kind: column } : column, sent)).toBe(stored);
  });

  // 30 February fits the pattern for instants, but Date.UTC rolls it over to 2 March, so isDate
  // refuses it.
  it.each<[Column | Column['kind'], unknown]>([
    ['text', 12],
    [currency, 'XYZ'],
    ['integer', 1.5],
    ['integer', '1'],
    ['real', Number.NaN],
    ['boolean', 'true'],
    [roles, ['owner', 'king']],
    [roles, 'owner'],
    ['record', '[]'],
    ['document', '{ "item": '],
    ['date', '2026-02-29'],
    ['date', '2026-03-01T00:00:00.000Z'],
    ['time', '24:30:00'],
    ['instant', '2026-03-01'],
    ['instant', '2026-02-30T10:00:00.000Z'],
    ['instant', '2026-03-01T25:00:00.000Z'],
    ['instant', 1772350200000],
  ])('%j cannot hold %j', (column, sent) => {
    // Undefined means refused; null would be a valid stored value, the empty one.
    expect(toStored(typeof column === 'string' ? { kind: column } : column, sent)).toBeUndefined();
  });
});

it.each<[Column['kind'], StoredValue, unknown]>([
  ['boolean', 0, false],
  ['boolean', null, null],
  ['list', '["owner"]', ['owner']],
  ['record', '{"a":1}', { a: 1 }],
  ['document', '{"a":1}', '{"a":1}'],
  ['real', 0, 0],
])('a stored %s %j reads as %j', (kind, stored, value) => {
  // Lists and records are parsed into new objects, so they can only be compared by content.
  expect(fromStored({ kind }, stored)).toEqual(value);
});
