/*
 * Runs measureStorage against stubbed sources and checks the ids and labels of the slices that
 * come out. The sources are rebuilt before each test, and single tests replace one of them to
 * delay or fail it. Covered are the two groupings, the early partial report and the handling of
 * failures.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import type { FileSystem } from '#/device/files/UserFiles';
import type { DatabaseUsage } from '#/library/data/databaseUsage';
import { EMPTY_CACHE_USAGE } from '../cache/summarizeCache';
import { FileGrouping } from './groupCachedFiles';
import { measureStorage, type StorageMeasurement, type StorageSources } from './measureStorage';

const makeFile = (fileId: string, collection: string) => ({
  fileId,
  collection,
  bytes: 10,
  pending: false,
  pinned: false,
});
/**
 * The table has no entity, so its 7 bytes end up in the shared `table:__other__` slice.
 */
const database: DatabaseUsage = {
  tables: [{ table: 'notes', entity: null, kind: 'other', bytes: 7, rows: 1 }],
  fileBytes: null,
  freeBytes: null,
  precision: 'logical',
};
const lookupMimeTypes = vi.fn(async () => new Map([['scan', 'application/dicom']]));
const renditions = { list: async () => ['scan'], stat: async () => ({ size: 3 }) } as unknown as FileSystem;

let sources: StorageSources;
beforeEach(() => {
  // Clears the recorded calls but keeps the implementation, so that the first test can assert that
  // no lookup happened.
  lookupMimeTypes.mockClear();
  sources = {
    getDatabaseUsage: async () => database,
    ensureDocuments: async () => ({
      getCacheUsage: async () => ({ ...EMPTY_CACHE_USAGE, evictableBytes: 20 }),
      listCachedFiles: async () => [makeFile('scan', 'patient_document'), makeFile('face', 'profile_picture')],
    }),
    files: { renditions },
    lookupMimeTypes,
  };
});
const idsOf = ({ report }: StorageMeasurement) => report.slices.map(({ id }) => id);

it('groups files by what they are for, or by their format', async () => {
  const byUse = await measureStorage(sources);
  expect(idsOf(byUse)).toEqual([
    'cache:patient_document:evictable',
    'cache:profile_picture:evictable',
    'cache:renditions',
    'table:__other__',
  ]);
  expect(lookupMimeTypes).not.toHaveBeenCalled();
  const byFormat = await measureStorage(sources, FileGrouping.Mime);
  // Both files have 10 bytes, and the sort is stable, so the groups keep the order in which the
  // files were listed. The lookup knows nothing of 'face', which therefore falls under 'unknown'.
  expect(byFormat.report.slices.slice(0, 2).map(({ label }) => label)).toEqual([
    'صور DICOM (محفوظة مؤقتاً)',
    'صيغة غير معروفة (محفوظة مؤقتاً)',
  ]);
  expect([...byFormat.members]).toEqual([
    ['dicom', ['scan']],
    ['unknown', ['face']],
  ]);
});

it('reports the files while the database is still being measured', async () => {
  let answer = (_usage: DatabaseUsage) => {};
  // Resolved only from within `onFirstPart`. If measureStorage waited for the database before
  // calling it, this test would hang until its timeout.
  const measuring = new Promise<DatabaseUsage>((resolve) => {
    answer = resolve;
  });
  const onFirstPart = vi.fn((soFar: StorageMeasurement) => {
    // Two file groups and the renditions; the database adds the fourth slice afterwards.
    expect(idsOf(soFar)).toHaveLength(3);
    answer(database);
  });
  const whole = await measureStorage({ ...sources, getDatabaseUsage: () => measuring }, undefined, onFirstPart);
  expect(onFirstPart).toHaveBeenCalledOnce();
  expect(idsOf(whole)).toHaveLength(4);
});

it('reports what can be measured, whatever fails', async () => {
  const fail = () => Promise.reject(new Error('The disk is damaged'));
  const withoutFiles = await measureStorage({ ...sources, ensureDocuments: fail });
  // The renditions can still be measured here, but without the cache's usage they get no slice, so
  // only the database's row is left.
  expect(idsOf(withoutFiles)).toEqual(['table:__other__']);
  const nothing = { list: fail } as unknown as FileSystem;
  const empty = { ensureDocuments: fail, getDatabaseUsage: fail, files: { renditions: nothing }, lookupMimeTypes };
  expect((await measureStorage(empty)).report).toMatchObject({ slices: [], totalBytes: 0 });
});
