/*
 * Checks how documents are put into categories and age buckets, and how groups become a flat list
 * of headings and items. Ages are counted back from a fixed `NOW`, so the results don't depend on
 * the clock.
 */
import { HOUR_MS } from '@quorvelane/domain/durations';
import { expect, it } from 'vitest';
import type { ExplorerDocument } from '#/records/documents/ExplorerDocument';
import { buildRows, type GroupBy, headerIndices } from './buildRows';
import { dateBucket, mimeCategory } from './documentGroups';

const NOW = Date.parse('2026-12-27T12:00:00Z');
const hoursAgo = (hours: number) => new Date(NOW - hours * HOUR_MS).toISOString();

const rowsOf = (documents: Partial<ExplorerDocument>[], groupBy: GroupBy, collapsed: string[] = []) =>
  buildRows(documents as ExplorerDocument[], groupBy, new Set(collapsed), NOW);
/**
 * Writes an item as its id and a heading as its label and count, so that one array shows order,
 * grouping and counts together.
 */
const brief = (rows: ReturnType<typeof buildRows>) =>
  rows.map((row) => (row.kind === 'item' ? row.doc.id : `${row.label} ${row.count}`));

it.each([
  ['image/jpeg', 'a.jpg', 'image'],
  ['image/x-3ds', 'jaw', 'model'],
  ['application/octet-stream', 'JAW.STL', 'model'],
  [null, 'letter.pdf', 'other'],
  ['application/pdf', null, 'pdf'],
  ['application/vnd.openxmlformats-officedocument.wordprocessingml.document', 'a.docx', 'document'],
  ['text/csv', 'a.csv', 'document'],
  ['application/zip', 'a.zip', 'other'],
])('puts files of type %s with the name %s into the category %s', (type, name, category) => {
  expect(mimeCategory(type, name)).toBe(category);
});

// A limit belongs to the older bucket: 23 hours is still `today`, exactly 24 is `week`. An instant
// five hours ahead has a negative age and counts as `today` too.
it.each([
  [hoursAgo(-5), 'today'],
  [hoursAgo(23), 'today'],
  [hoursAgo(24), 'week'],
  [hoursAgo(8 * 24), 'month'],
  [hoursAgo(40 * 24), 'older'],
  ['soon', 'unknown'],
  [null, 'unknown'],
])('puts %s under %s', (instant, bucket) => {
  expect(dateBucket(instant, NOW)).toBe(bucket);
});

it('groups documents by treatment, each group where its first document stood', () => {
  const crown = { treatment_id: 't', treatment_name: 'تاج', treatment_tooth_ids: ['Tooth36' as const] };
  const documents = [
    { id: 'a', treatment_id: null },
    { id: 'b', ...crown },
    { id: 'c', treatment_id: null },
    { id: 'd', treatment_id: 'u', treatment_name: '', treatment_tooth_ids: [] },
    { id: 'e', ...crown },
  ];
  const rows = rowsOf(documents, 'treatment');
  // The group without a treatment leads because `a` does, and `c` joins it there although `b`
  // stands between them. The empty name of `d` gives way to the general label.
  expect(brief(rows)).toEqual(['غير مرتبطة بمعالجة 2', 'a', 'c', 'تاج 2', 'b', 'e', 'معالجة 1', 'd']);
  expect(headerIndices(rows)).toEqual([0, 3, 6]);
  // The empty tooth list of `d` leaves `toothIds` out altogether.
  expect(headerIndices(rows).map((at) => 'toothIds' in (rows[at] as object))).toEqual([false, true, false]);
  expect(brief(rowsOf(documents, 'treatment', ['t']))).toEqual([
    'غير مرتبطة بمعالجة 2',
    'a',
    'c',
    'تاج 2',
    'معالجة 1',
    'd',
  ]);
  expect(brief(rowsOf(documents, 'none', ['t']))).toEqual(['a', 'b', 'c', 'd', 'e']);
});
