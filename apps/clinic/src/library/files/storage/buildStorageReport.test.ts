/*
 * Checks how the sizes of cached files, renditions, database tables, offline caches and the
 * application become the slices of one report. Small builders make the input, and a table of cases
 * compares the slices as short lines, in order. The grouping of files and of MIME types is checked
 * as well, since the report takes its file groups from there.
 */
import { expect, it } from 'vitest';
import { classifyTable, type DatabaseUsage, type TableUsage } from '#/library/data/databaseUsage';
import { EMPTY_CACHE_USAGE } from '../cache/summarizeCache';
import type { CachedFileEntry } from '../createDocumentsEngineApi';
import { buildStorageReport, type StorageReportInput, sliceSection } from './buildStorageReport';
import { groupCachedFiles, groupMembers, mimeFamily } from './groupCachedFiles';
import { summarizeOfflineCaches } from './offlineCaches';

/**
 * Neither pending nor pinned unless a test says so, which makes it a file that can be freed.
 */
const makeFile = (fileId: string, bytes: number, more: object = {}): CachedFileEntry => ({
  fileId,
  collection: 'patient_document',
  bytes,
  pending: false,
  pinned: false,
  ...more,
});

/**
 * "unsent" is pending as well as pinned. It must be counted once, among those that wait for their
 * upload.
 */
const files = [
  makeFile('face', 5, { collection: 'profile_picture', pinned: true }),
  makeFile('scan', 100),
  makeFile('unsent', 30, { pending: true, pinned: true }),
  makeFile('kept', 20, { pinned: true }),
  makeFile('photo', 50),
  makeFile('stray', 5, { collection: undefined }),
];
/**
 * Gives undefined for "stray", which the grouping puts under "unknown".
 */
const byCollection = ({ collection }: CachedFileEntry) => collection;

/**
 * A table given without rows gets null, for a count that isn't known, and not 0.
 */
const makeDatabase = (sizes: Record<string, [bytes: number, rows?: number]>, more: Partial<DatabaseUsage> = {}) => ({
  tables: Object.entries(sizes).map(
    ([table, [bytes, rows = null]]): TableUsage => ({ table, ...classifyTable(table), bytes, rows }),
  ),
  fileBytes: null,
  freeBytes: null,
  precision: 'logical' as const,
  ...more,
});

/** A row of the page in a line: id, label, bytes and how many. */
const linesOf = (input: StorageReportInput) =>
  buildStorageReport(input).slices.map(({ id, label, bytes, items }) => [id, label, bytes, items ?? null]);

it('names what can be freed first, then what waits for its upload or is kept', () => {
  const report = buildStorageReport({
    cache: { ...EMPTY_CACHE_USAGE, evictableBytes: 155 },
    fileGroups: groupCachedFiles(files, byCollection),
    renditions: { bytes: 3000, files: 2 },
  });
  // Only slices that can be freed have a target. The 150 bytes are "scan" and "photo", 100 + 50.
  expect(report.slices.map(({ label, bytes, items, target }) => [label, bytes, items, target])).toEqual([
    ['مستندات المرضى (محفوظة مؤقتاً)', 150, 2, { kind: 'cache', group: 'patient_document' }],
    ['ملفات غير مصنّفة (محفوظة مؤقتاً)', 5, 1, { kind: 'cache', group: 'unknown' }],
    ['نسخ الصور المهيّأة للعرض', 3000, 2, { kind: 'renditions' }],
    ['مستندات المرضى (بانتظار الرفع)', 30, 1, undefined],
    ['مستندات المرضى (متاحة دون إنترنت)', 20, 1, undefined],
    ['الصور الشخصية (متاحة دون إنترنت)', 5, 1, undefined],
  ]);
  // What can be freed is 150 + 5 + 3000 = 3155. The 30 + 20 + 5 that have to stay make it 3210.
  expect(report).toMatchObject({ totalBytes: 3210, reclaimableBytes: 3155 });
  // Pending and pinned files are absent, so the groups name just the files that may be removed.
  expect(groupMembers(files, byCollection)).toEqual(
    new Map([
      ['patient_document', ['scan', 'photo']],
      ['unknown', ['stray']],
    ]),
  );
});

it.each<[string, StorageReportInput, unknown[]]>([
  ['nothing', {}, []],
  ['prepared pictures without a cache', { renditions: { bytes: 9, files: 1 } }, []],
  [
    'tables of the clinic, the largest first',
    {
      database: makeDatabase({
        ps_data__treatments: [10, 1],
        ps_data__labs: [7, 2],
        ps_data__files: [20, 3],
        ps_data_local__files: [5],
        ps_data__chairs: [1, 1],
        ps_data__todos: [0, 0],
        ps_oplog: [40],
        fts_patients_data: [8],
        notes: [2],
      }),
    },
    [
      ['table:files', 'جدول الملفات', 25, 3],
      ['table:treatments', 'جدول المعالجات', 10, 1],
      ['table:__other__', 'جداول أخرى في قاعدة البيانات', 10, 2],
      ['db:search', 'فهارس البحث', 8, null],
      ['db:sync', 'بيانات المزامنة', 40, null],
    ],
  ],
  [
    'a file that is larger than its tables',
    { database: makeDatabase({ notes: [10] }, { fileBytes: 100, freeBytes: 30 }) },
    [
      ['table:__other__', 'جداول أخرى في قاعدة البيانات', 10, null],
      ['db:overhead', 'فهارس وبيانات إضافية', 60, null],
      ['db:free', 'مساحة محجوزة غير مستخدمة', 30, null],
    ],
  ],
  [
    'more free room than the tables leave',
    { database: makeDatabase({}, { fileBytes: 20, freeBytes: 30 }) },
    [['db:free', 'مساحة محجوزة غير مستخدمة', 20, null]],
  ],
  [
    'caches of a browser, and an application that counts them among its data',
    {
      offline: summarizeOfflineCaches([
        { name: 'offline-meta', bytes: 1, entries: 1 },
        { name: 'a-precache-1', bytes: 20, entries: 5 },
        { name: 'somebody', bytes: 2, entries: 1 },
        { name: 'a-precache-2', bytes: 30, entries: 6 },
        { name: 'my-runtime', bytes: 0, entries: 0 },
      ]),
      deviceApp: { appBytes: 0, dataBytes: 60, cacheBytes: null, source: 'test' },
    },
    [
      ['offline:app_version', 'نسخة التطبيق للعمل دون إنترنت', 50, 11],
      ['offline:other', 'ذاكرة مؤقتة أخرى', 2, 1],
      ['offline:meta', 'بيانات تنظيمية', 1, 1],
      ['app:install', 'التطبيق نفسه', 0, null],
      ['app:other', 'بيانات أخرى للتطبيق', 7, null],
    ],
  ],
])('shows %s', (_, input, expected) => {
  // In the last case, the two precaches add up to 20 + 30 = 50 bytes and 5 + 6 = 11 entries. The
  // offline caches count as part of the application's data, so 60 - (50 + 2 + 1) = 7 remain for
  // its other data. An application size of 0 is still shown, unlike the empty runtime cache.
  expect(linesOf(input)).toEqual(expected);
});

it('adds up one section', () => {
  // The notes are there to be left out: with them, the sum would be 15 and not 5.
  const report = buildStorageReport({
    database: makeDatabase({ notes: [10] }),
    deviceApp: { appBytes: 5, dataBytes: null, cacheBytes: null, source: 'test' },
  });
  // Arrays have to match in length here, so this also shows that a data size of null makes no
  // slice.
  expect(sliceSection(report, 'app')).toMatchObject({ slices: [{ id: 'app:install' }], totalBytes: 5 });
});

// Case doesn't matter. A type that is missing or empty is "unknown", while one that is given but
// fits no family is "other".
it.each([
  ['APPLICATION/PDF', 'pdf'],
  ['model/stl', 'model'],
  ['application/vnd.ms-pki.stl', 'model'],
  ['application/dicom', 'dicom'],
  ['image/png', 'image'],
  ['application/zip', 'other'],
  ['', 'unknown'],
  [null, 'unknown'],
])('puts the type %s into the family %s', (type, family) => {
  expect(mimeFamily(type)).toBe(family);
});
