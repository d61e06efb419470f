/*
 * Saves documents through a fixture of Expo's file system that works on the real disk, with
 * Android as the platform and the share sheet mocked. The folder chosen in one test is remembered
 * in the next, so the order of the tests matters: the first has to ask for it, and the second
 * relies on not being asked.
 */
import { randomBytes } from 'node:crypto';
import { readFileSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { afterAll, afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Directory, File, Paths } from '#/device/files/fixtures/expoFileSystem';
import type { UserFiles } from '#/device/files/UserFiles';
import { shareSheet } from '#/device/shareSheet';
import { saveDocumentToDevice } from './saveDocumentToDevice';
import { saveRefusedDocuments } from './saveRefusedDocuments';

vi.mock('expo-file-system', () => import('#/device/files/fixtures/expoFileSystem'));
vi.mock('react-native', () => ({ Platform: { OS: 'android' } }));
// The full path pins the module to index.ts, whatever the short one resolves to.
vi.mock('#/device/saveFile', () => import('#/device/saveFile/index.ts'));
vi.mock('#/device/shareSheet', () => ({ shareSheet: { takesFiles: true, openFile: vi.fn() } }));

/** Longer than one chunk of the copy. */
const content = randomBytes(1_200_000);
const copy = join(Paths.document.path, 'scan');
writeFileSync(copy, content);
/**
 * Serves as cached and as staged address, so both the direct save and the fallback to sharing find
 * the bytes.
 */
const uri = async () => `file://${copy}`;

const save = (name = 'بانوراما.png') =>
  saveDocumentToDevice({
    source: { cachedUri: uri, stagedUri: uri },
    fileId: 'scan',
    name,
    mimeType: 'image/png',
  });

beforeEach(() => {
  vi.clearAllMocks();
  // Spied on without a replacement: the fixture's picker still answers, and its calls are counted.
  vi.spyOn(Directory, 'pickDirectoryAsync');
});
// Puts the patched prototypes back, but doesn't reset the chosen folder.
afterEach(() => void vi.restoreAllMocks());
afterAll(() => rmSync(dirname(Paths.document.path), { recursive: true }));

it('asks for a folder once, and copies each document whole into it', async () => {
  expect([await save('قبل.png'), await save('بعد.png')]).toEqual(['folder', 'folder']);
  expect(Directory.pickDirectoryAsync).toHaveBeenCalledTimes(1);
  // The picker answers with the same folder again, which gives the test its path. The call has to
  // follow the count above, since it would raise it.
  const folder = await Directory.pickDirectoryAsync();
  for (const name of ['قبل.png', 'بعد.png']) expect(readFileSync(join(folder.path, name)).equals(content)).toBe(true);
});

it('offers the share sheet where the folder cannot be used any more, and asks for another one next time', async () => {
  // Fails once only. The first save thus forgets the folder and shares, and the second asks and
  // succeeds.
  vi.spyOn(Directory.prototype, 'createFile').mockImplementationOnce(() => {
    throw new Error('The folder is gone');
  });
  expect(await save()).toBe('shared');
  expect(shareSheet.openFile).toHaveBeenCalledWith(expect.objectContaining({ name: 'بانوراما.png' }));
  expect(Directory.pickDirectoryAsync).not.toHaveBeenCalled();
  expect(await save()).toBe('folder');
  expect(Directory.pickDirectoryAsync).toHaveBeenCalledTimes(1);
});

it('leaves no incomplete file in the folder when the device is full', async () => {
  const { open } = File.prototype;
  // A function and not an arrow, since it needs the file as `this`. Only handles for writing are
  // broken, so the source can still be read.
  vi.spyOn(File.prototype, 'open').mockImplementation(function (this: File, mode) {
    const handle = open.call(this, mode);
    if (mode === 'w') {
      handle.writeBytes = () => {
        throw new Error('No space left');
      };
    }
    return handle;
  });
  expect(await save('ممتلئ.png')).toBe('shared');
  const names = (await Directory.pickDirectoryAsync()).list().map(({ name }) => name);
  // Sharing instead isn't enough: the file that was created before the write failed must be
  // removed, too.
  expect(names).not.toContain('ممتلئ.png');
});

it('shares instead when no folder is chosen', async () => {
  vi.spyOn(Directory.prototype, 'createFile').mockImplementationOnce(() => {
    throw new Error('The folder is gone');
  });
  // Makes the application forget the folder, without which the next save wouldn't ask.
  await save();
  vi.mocked(Directory.pickDirectoryAsync).mockRejectedValueOnce(new Error('The picker was cancelled'));
  expect(await save()).toBe('shared');
});

it('saves refused documents although the file of one is gone, and says that not all were saved', async () => {
  // The key is built from the collection and the id, so only its ending is compared.
  const attachments = { uri: async (key: string) => (key.endsWith('gone') ? null : uri()) };
  const documents = ['gone', 'kept'].map((fileId) => ({ fileId, name: `${fileId}.png`, mimeType: 'image/png' }));
  // Without staging, the cached address is also the staged one.
  const files = { attachments, staging: null } as unknown as UserFiles;
  // The missing document comes first, which shows that the loop goes on to the next before it
  // rejects.
  await expect(saveRefusedDocuments(files, documents)).rejects.toThrow('Not all');
  const names = (await Directory.pickDirectoryAsync()).list().map(({ name }) => name);
  expect(names).toContain('kept.png');
});
