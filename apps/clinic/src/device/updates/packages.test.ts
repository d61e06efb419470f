/*
 * Takes one package through its whole life: fetched, cut short, resumed, renamed, read, installed
 * and removed. Real files below a fixture's folders stand in for the device's, and the faked
 * download tasks write to them. Each step builds on the file that the former one left.
 */
import { appendFileSync, readFileSync, truncateSync } from 'node:fs';
import { expect, it, vi } from 'vitest';
import { Directory, File, Paths } from '../files/fixtures/expoFileSystem';
import { packages } from './packages';

/**
 * 251 doesn't divide the piece size, so pieces in the wrong order would show: the first begins
 * with 0, the second with 16384 % 251 = 69.
 */
const served = Uint8Array.from({ length: 150_000 }, (_, index) => index % 251);
const installer = vi.hoisted(() => vi.fn());

vi.mock('expo-device', () => ({ supportedCpuArchitectures: ['x86'] }));
vi.mock('expo-intent-launcher', () => ({ startActivityAsync: installer }));
/** As Android does it: cuts the file to where the task had come, and appends the rest. */
vi.mock('expo-file-system', async () => {
  const files = await import('../files/fixtures/expoFileSystem');
  type Options = { onProgress(progress: { bytesWritten: number }): void };
  const makeTask =
    (file: File, from: number, { onProgress }: Options) =>
    async () => {
      if (from === 0) file.create({ overwrite: true });
      // From byte 70,000, the file is cut there and gets the remaining 80,000, which makes 150,000
      // again.
      truncateSync(file.path, from);
      appendFileSync(file.path, served.subarray(from));
      onProgress({ bytesWritten: file.size });
      return file;
    };
  const DownloadTask = {
    fromSavable: ({ fileUri, resumeData }: { fileUri: string; resumeData: string }, options: Options) => ({
      resumeAsync: makeTask(new files.File(fileUri), Number(resumeData), options),
    }),
  };
  const createDownloadTask = (_url: string, file: File, options: Options) => ({
    downloadAsync: makeTask(file, 0, options),
  });
  // Extends the fixture's own class instead of replacing it, so that `instanceof File` still holds
  // for the entries that a folder lists.
  return { ...files, File: Object.assign(files.File, { createDownloadTask }), DownloadTask };
});

it('keeps packages in one folder, and goes on with one from any byte', async () => {
  expect(packages.list()).toBeNull();
  packages.createFolder();
  // A folder among the packages, which `list` must leave out.
  new Directory(Paths.cache, 'apk-updates', 'folder').create();
  const onWritten = vi.fn();
  expect(await packages.download('https://files.test/2.apk', '2+b.part', 0, onWritten)).toBe(true);
  truncateSync(new File(Paths.cache, 'apk-updates', '2+b.part').path, 70_000);
  expect(packages.size('2+b.part')).toBe(70_000);
  expect(await packages.download('https://files.test/2.apk', '2+b.part', 70_000, onWritten)).toBe(true);
  // The resumed download also reports the whole length, not only the 80,000 bytes it added.
  expect(onWritten.mock.calls).toEqual([[served.length], [served.length]]);
  packages.rename('2+b.part', '2+b.apk');
  expect(packages.list()).toEqual(['2+b.apk']);

  const pieces = [...packages.read('2+b.apk')];
  expect(pieces.length).toBeGreaterThan(2);
  expect(Buffer.concat(pieces).equals(served)).toBe(true);
  expect(readFileSync(new File(Paths.cache, 'apk-updates', '2+b.apk').path).equals(served)).toBe(true);

  await packages.install('2+b.apk');
  expect(installer).toHaveBeenCalledWith(
    'android.intent.action.INSTALL_PACKAGE',
    expect.objectContaining({ flags: 1, type: 'application/vnd.android.package-archive' }),
  );
  packages.remove('2+b.apk');
  // The folder still exists, so the list is empty and not null.
  expect([packages.size('2+b.apk'), packages.list()]).toEqual([null, []]);
});
