/*
 * Runs uploads and downloads through their stages with a mocked plugin and ten bytes in memory.
 * The tests look at three things: whether the plugin is called at all, what the stages add to
 * `filePatch`, and how failures and aborts end an attempt. The last test covers the in-memory
 * source that the others read from.
 */
import { expect, it, vi } from 'vitest';
import { abortError } from '#/utils/abortError';
import type { CollectionConfig } from '../CollectionConfig';
import { makeFileRecord } from '../fixtures/makeFileRecord';
import type { FileRecord, TransferReport } from '../vocabulary';
import { createHashStage } from './createHashStage';
import { createMetadataStage } from './createMetadataStage';
import { createThumbnailStage } from './createThumbnailStage';
import { Downloader } from './Downloader';
import { collectStream, memorySource } from './memorySource';
import type { PipelineStage } from './runPipeline';
import { sha256Hex } from './Sha256Hasher';
import { Uploader } from './Uploader';

const bytes = Uint8Array.from({ length: 10 }, (_, index) => index);
/**
 * One mock serves as both the upload and the download plugin and is shared by the tests, so those
 * that look at its calls clear it first. Clearing keeps the successful default answer.
 */
const move = vi.fn(async (): Promise<TransferReport> => 'success');
/**
 * Sets no limits and no stages unless given. The cast allows leaving out the parts of a config
 * that these tests don't need.
 */
const makeConfig = (given: Partial<CollectionConfig>) =>
  ({
    id: 'scans',
    sizeLimitBytes: null,
    mimeAllowlist: null,
    pipeline: { upload: [], download: [] },
    uploadPlugin: { upload: move },
    downloadPlugin: { download: move },
    ...given,
  }) as unknown as CollectionConfig;

/**
 * Chunks of 4 split the ten bytes into 4, 4 and 2, so stages have to cope with more than one
 * chunk.
 */
const requestFor = (file: FileRecord) => ({
  file,
  source: memorySource(bytes, { chunkSize: 4 }),
  signal: new AbortController().signal,
  onProgress: () => {},
});
const upload = (stages: PipelineStage[], file = makeFileRecord(), signal = new AbortController().signal) =>
  new Uploader(makeConfig({ pipeline: { upload: stages, download: [] } })).execute({ ...requestFor(file), signal });

// The size limit is inclusive: 10 bytes pass and 11 don't. An unknown size or type passes, and an
// empty allowlist permits any type, as null does.
it.each([
  [{ sizeLimitBytes: 10 }, { sizeBytes: 11 }, 'too_large'],
  [{ sizeLimitBytes: 10 }, { sizeBytes: 10 }, undefined],
  [{ sizeLimitBytes: 10 }, { sizeBytes: null }, undefined],
  [{ mimeAllowlist: ['image/*'] }, { mimeType: 'image/png' }, undefined],
  [{ mimeAllowlist: ['image/*'] }, { mimeType: 'application/pdf' }, 'unsupported_type'],
  [{ mimeAllowlist: ['image/*', 'application/pdf'] }, { mimeType: 'application/pdf' }, undefined],
  [{ mimeAllowlist: ['image/*'] }, { mimeType: null }, undefined],
  [{ mimeAllowlist: [] }, { mimeType: 'application/pdf' }, undefined],
])('with %o, a file with %o is refused as: %s', async (limits, about, code) => {
  move.mockClear();
  const result = await new Uploader(makeConfig(limits)).execute(requestFor(makeFileRecord(about)));
  expect(result.error?.code).toBe(code);
  expect(result.outcome).toBe(code ? 'failed' : 'success');
  // A refused file must not reach the plugin.
  expect(move).toHaveBeenCalledTimes(code ? 0 : 1);
});

it('runs the stages before the upload, which gets what they have found out about the file', async () => {
  const thumbnail = { mimeType: 'image/webp', width: 8, height: 6 };
  move.mockClear();
  const { filePatch } = await upload([
    createHashStage(),
    createMetadataStage({ extract: async () => ({ pageCount: 3, author: undefined }) }),
    createThumbnailStage({ generator: { generate: async () => thumbnail }, store: { put: async () => 'small' } }),
  ]);
  // The author that the extractor left undefined is stored as null.
  expect(filePatch).toMatchObject({
    contentHash: sha256Hex(bytes),
    metadata: { pageCount: 3, author: null },
    thumbnail: { ...thumbnail, storagePath: 'small', generationStatus: 'succeeded' },
  });
  // The plugin gets the record with the patch already merged in, so it can send the hash and the
  // thumbnail along with the file.
  expect(move).toHaveBeenCalledWith(expect.objectContaining({ file: { ...makeFileRecord(), ...filePatch } }));
});

it('hashes a file with a known hash only if forced to', async () => {
  const file = makeFileRecord({ contentHash: 'known' });
  expect((await upload([createHashStage()], file)).filePatch).toEqual({});
  expect((await upload([createHashStage({ force: true })], file)).filePatch.contentHash).toBe(sha256Hex(bytes));
});

// A failed thumbnail is noted in the patch and the upload goes on. An abort has to pass through
// the same stage as a rejection, or a cancelled upload would continue.
it('uploads a file whose thumbnail fails, but not after an abort', async () => {
  const failing = (error: Error) =>
    createThumbnailStage({
      generator: {
        generate: async () => {
          throw error;
        },
      },
      store: { put: async () => '' },
    });
  const { outcome, filePatch } = await upload([failing(new Error('no picture'))]);
  expect([outcome, filePatch.thumbnail?.generationStatus]).toEqual(['success', 'failed']);
  await expect(upload([failing(abortError())])).rejects.toMatchObject({ name: 'AbortError' });
  // The signal is aborted before the start; the error names the stage at which the run stopped.
  const aborted = upload([createHashStage()], makeFileRecord(), AbortSignal.abort());
  await expect(aborted).rejects.toMatchObject({ name: 'AbortError', message: expect.stringContaining('"hash"') });
});

it('runs the stages of a download only once the file has arrived', async () => {
  const download = () =>
    new Downloader(makeConfig({ pipeline: { upload: [], download: [createHashStage()] } })).execute(
      requestFor(makeFileRecord()),
    );
  expect((await download()).filePatch.contentHash).toBe(sha256Hex(bytes));
  // Holds for the next call only. The hash stage must not run then, as there is no arrived file to
  // read, so the patch stays empty.
  move.mockResolvedValueOnce({ outcome: 'retry', error: { code: 'network', message: 'away' } });
  expect(await download()).toEqual({
    outcome: 'retry',
    error: { code: 'network', message: 'away' },
    filePatch: {},
  });
});

// A chunk size of 0 must neither loop forever nor lose bytes, and 99 exceeds the data. Opening the
// source twice shows that one reading doesn't use it up, which matters when several stages read
// the same file.
it.each([0, 4, 10, 99])('streams bytes in chunks of %i, from the first one each time', async (chunkSize) => {
  const source = memorySource(bytes, { chunkSize });
  expect(await collectStream(source.openReadable())).toEqual(bytes);
  expect(await collectStream(source.openReadable())).toEqual(bytes);
  expect(await collectStream(memorySource(new Uint8Array(), { chunkSize }).openReadable())).toHaveLength(0);
});
