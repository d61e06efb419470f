/*
 * Runs the storage screen in a test clinic whose file engine and database measurement are mocks,
 * and checks the text of its cards, its alerts and the calls that reach the mocks. The cached
 * files live in one shared list: the engine reads it for sizes and entries, and `evictCache`
 * removes from it, so a later measurement sees the effect. The list, the mocks and the connection
 * are set anew before each test. Some tests hold a promise open to decide when a measurement ends.
 */
import { act, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { DatabaseUsage } from '#/library/data/databaseUsage';
import { system$ } from '#/library/data/system';
import { summarizeCache } from '#/library/files/cache/summarizeCache';
import type { CachedFileEntry } from '#/library/files/createDocumentsEngineApi';
import { isOfflineModeForced$ } from '#/library/session/offline';
import { openTestClinic } from '#test/openTestClinic';
import { StorageScreen } from './StorageScreen';

const MIB = 1024 ** 2;
/**
 * By default a file can be freed: it is neither pending nor pinned.
 */
const file = (fileId: string, about: Partial<CachedFileEntry> = {}): CachedFileEntry => ({
  fileId,
  collection: 'patient_document',
  bytes: 10 * MIB,
  pending: false,
  pinned: false,
  ...about,
});

/**
 * Together with the four files of `beforeEach` this makes 40 + 20 = 60 MiB, so the database's 20
 * MiB come to 33%.
 */
const DATABASE: DatabaseUsage = {
  tables: [{ table: 'ps_data__treatments', entity: 'treatments', kind: 'synced', bytes: 20 * MIB, rows: null }],
  fileBytes: 20 * MIB,
  freeBytes: 0,
  precision: 'exact',
};

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
let files: CachedFileEntry[];
const getDatabaseUsage = vi.fn<() => Promise<DatabaseUsage>>();
const ensureDocuments = vi.fn();
const engine = {
  getCacheUsage: async () =>
    summarizeCache(
      files.map(({ fileId, collection, bytes, pending, pinned }) => ({
        key: `${collection}/${fileId}`,
        size: bytes,
        hash: null,
        lastAccessAt: 0,
        accessCount: 1,
        dirty: pending,
        pinned,
      })),
    ),
  listCachedFiles: async () => files,
  evictCache: vi.fn(async ({ fileIds }: { fileIds: readonly string[] }) => {
    files = files.filter(({ fileId }) => !fileIds.includes(fileId));
    // Holds because the test files have 10 MiB each: two ids give 20 MiB.
    return { freedBytes: fileIds.length * 10 * MIB, evictedFiles: fileIds.length };
  }),
};

beforeEach(async () => {
  clinic = await openTestClinic();
  // Just the first two can be freed, 20 of the 40 MiB: `waiting` is still pending and `kept` is
  // pinned.
  files = [file('xray'), file('letter'), file('waiting', { pending: true }), file('kept', { pinned: true })];
  getDatabaseUsage.mockReset().mockResolvedValue(DATABASE);
  ensureDocuments.mockReset().mockResolvedValue(engine);
  // `mockClear` forgets the calls but keeps the implementation, which the tests need.
  engine.evictCache.mockClear();
  Object.assign(clinic.currentStatus, { connected: true });
  // No renditions, so the files' total is that of the cached files alone.
  const renditions = { list: async () => [], stat: async () => null };
  // Changes the object that `system$` holds at this moment, so it has to follow `openTestClinic`
  // and precede `show`.
  Object.assign(system$.peek() ?? {}, { files: { renditions }, getDatabaseUsage, ensureDocuments });
});
afterEach(() => clinic.close());

/** The text of a card, without invisible direction marks. */
const read = async (title: string) =>
  (await screen.findByRole('region', { name: title })).textContent?.replaceAll('\u200e', '');

const FREE = { name: 'إفراغ' };

it('shows the files at once, and percentages once the database is measured', async () => {
  // A promise runs its executor at once, so `finish` is the real resolver before the screen is
  // shown.
  let finish = (_: DatabaseUsage) => {};
  getDatabaseUsage.mockReturnValue(new Promise((resolve) => (finish = resolve)));
  await clinic.show(<StorageScreen />);
  // The lookahead forbids a percent sign after the item count: without the database there is no
  // total to take a share of.
  expect(await read('الملفات')).toMatch(/40\.0 م\.ب.*مستندات المرضى \(محفوظة مؤقتاً\)عنصران(?!.*%)/);
  expect(await read('قاعدة البيانات')).toContain('جارٍ القياس…');
  await act(async () => finish(DATABASE));
  expect(await read('قاعدة البيانات')).toMatch(/جدول المعالجات.*33%.*20\.0 م\.ب/);
  expect(await read('الملفات')).toContain('33%');
});

it('frees files after a confirmation, without waiting for the database to be measured', async () => {
  // Never settles, so freeing could not end if it waited for the database.
  getDatabaseUsage.mockReturnValue(new Promise(() => {}));
  const user = await clinic.show(<StorageScreen />);
  await user.click(await screen.findByTestId('storage-evict-button'));
  await user.click(await screen.findByText('إلغاء'));
  expect(engine.evictCache).not.toHaveBeenCalled();

  await user.click(screen.getByTestId('storage-evict-button'));
  await screen.findByText(/سيتم تحرير 20\.0 م\.ب من هذا الجهاز\./);
  await user.click(await screen.findByRole('button', FREE));
  await screen.findByText('تم تحرير 20.0 م.ب من هذا الجهاز.');
  expect(engine.evictCache.mock.calls).toEqual([[{ fileIds: ['xray', 'letter'] }]]);
  await user.click(screen.getByText('حسناً'));
  expect(clinic.track.mock.calls).toEqual([['storage:cleared', { tier: 'cache', freedBytes: 20 * MIB }]]);
  expect(await read('الملفات')).not.toContain('محفوظة مؤقتاً');
  // Freeing measures the files again, but that run shares the database promise of the first one.
  expect(getDatabaseUsage).toHaveBeenCalledOnce();
});

it('warns without a network that freed photos cannot be opened, if there are any to free', async () => {
  isOfflineModeForced$.set(true);
  await clinic.show(<StorageScreen />);
  expect(await read('الملفات')).toContain('لا يمكن فتحها حتى يعود');
  // Shows that the note goes away without a new visit, and leaves the shared flag off for the
  // tests that follow.
  act(() => isOfflineModeForced$.set(false));
  expect(await read('الملفات')).not.toContain('حتى يعود');
});

it('shows an error if freeing fails, and keeps the report', async () => {
  engine.evictCache.mockRejectedValueOnce(new Error('the disk is away'));
  const user = await clinic.show(<StorageScreen />);
  await user.click(await screen.findByTestId('storage-evict-button'));
  await user.click(await screen.findByRole('button', FREE));
  await screen.findByText('حدث خطأ أثناء إفراغ الملفات المحفوظة مؤقتاً.');
  await user.click(screen.getByText('حسناً'));
  // The failure ends `evict` before it measures again, so no event is sent and the earlier report
  // stays.
  expect(clinic.track).not.toHaveBeenCalled();
  expect(await read('الملفات')).toContain('محفوظة مؤقتاً');
});

it('shows an error, not an empty list, if the files could not be read, and retries', async () => {
  // Fails the first measurement; the retry gets the engine that `beforeEach` has set.
  ensureDocuments.mockRejectedValueOnce(new Error('no network'));
  const user = await clinic.show(<StorageScreen />);
  await screen.findByText('تعذّر قياس الملفات المحفوظة على هذا الجهاز.');
  expect(screen.queryByRole('region', { name: 'الملفات' })).toBeNull();
  await user.click(screen.getByText('إعادة المحاولة'));
  expect(await read('الملفات')).toContain('محفوظة مؤقتاً');
  expect(screen.queryByText('إعادة المحاولة')).toBeNull();
});

it('groups the files by format, even if an earlier measurement ends last', async () => {
  await clinic.insert('files', { id: 'xray', mime_type: 'image/png' }, { id: 'letter', mime_type: 'application/pdf' });
  const user = await clinic.show(<StorageScreen />);
  await read('الملفات');
  let finishLate = (_: unknown) => {};
  // Just the next measurement, for the first `mime`, gets this open promise. Those after it get
  // the engine at once.
  ensureDocuments.mockReturnValueOnce(new Promise((resolve) => (finishLate = resolve)));
  const choose = async (grouping: string) => {
    await user.click(screen.getByTestId('storage-grouping'));
    await user.click(await screen.findByTestId(`storage-grouping-${grouping}`));
  };
  await choose('mime');
  await choose('collection');
  await choose('mime');
  await screen.findByText('ملفات PDF (محفوظة مؤقتاً)');
  await choose('collection');
  await screen.findByText('مستندات المرضى (محفوظة مؤقتاً)');
  // Ends the first `mime` measurement after three newer ones have started. Its number is no longer
  // the latest, so its result must be dropped.
  await act(async () => finishLate(engine));
  expect(await read('الملفات')).not.toContain('ملفات PDF');
});
