/*
 * Checks the order by name, date and size, including blank and unreadable values and ties that the
 * id settles.
 */
import { expect, it } from 'vitest';
import type { ExplorerDocument } from '#/records/documents/ExplorerDocument';
import { type SortKey, sortDocuments } from './sortDocuments';

const sort = (rows: Partial<ExplorerDocument>[], sortBy: SortKey, locale?: string) =>
  sortDocuments(rows as ExplorerDocument[], sortBy, locale);
/**
 * The ids are the given places, so a result shows where each document came from.
 */
const named = (...names: (string | null)[]) => names.map((name, place) => ({ id: `${place}`, name }));

it.each([
  ['ar-SY', ['أشعة', 'صورة', 'Xray', null, ' ']],
  ['en', ['Xray', 'أشعة', 'صورة', null, ' ']],
])('puts names in the script of %s first, and nameless documents last', (locale, expected) => {
  const given = named(' ', 'Xray', 'صورة', null, 'أشعة');
  expect(sort(given, 'name', locale).map(({ name }) => name)).toEqual(expected);
});

it('compares numbers in names by their value, and ignores case and vowel signs', () => {
  const given = named('صورة 10', 'صورة 2', 'scan', 'SCAN', 'صُورة 1');
  // `scan` and `SCAN` compare as equal, so their ids 2 and 3 decide between them.
  expect(sort(given, 'name').map(({ id }) => id)).toEqual(['4', '1', '0', '2', '3']);
});

it('puts the latest and the largest first, and those without a date or size last, by their ids', () => {
  const rows = [
    { id: 'c', taken_at: null, size_bytes: null },
    { id: 'b', taken_at: 'gestern', size_bytes: 0 },
    { id: 'a', taken_at: '2026-01-01T10:00:00+03:00', size_bytes: 5 },
    // The latest instant, though as a text it comes before the one above.
    { id: 'd', taken_at: '2026-01-01T08:00:00Z', size_bytes: 40 },
  ];
  // 10:00 at +03:00 is 07:00 UTC, an hour before `d`. The unreadable date of `b` counts like the
  // missing one of `c`.
  expect(sort(rows, 'taken').map(({ id }) => id)).toEqual(['d', 'a', 'b', 'c']);
  expect(sort(rows, 'size').map(({ id }) => id)).toEqual(['d', 'a', 'b', 'c']);
  // The given array must keep its order.
  expect(rows[0]?.id).toBe('c');
});
