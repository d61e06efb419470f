import { afterEach, beforeEach, expect, it } from 'vitest';
import { pause } from '#/utils/pause';
import { openTestDatabase } from '#test/openTestDatabase';
import { type AddingDevice, addPatientDocuments } from './addPatientDocuments';
import type { UploadedFile } from './UploadedFile';

const place = { addingId: 'series', organizationId: 'clinic', patientId: 'rana', treatmentId: 'canal' };
const GIB = 2 ** 30;
const picture = { base64: 'AAAA', width: 220, height: 165, mimeType: 'image/jpeg' } as const;

let db: Awaited<ReturnType<typeof openTestDatabase>>['db'];
let powersync: Awaited<ReturnType<typeof openTestDatabase>>['powersync'];
let freed: string[];
beforeEach(async () => {
  ({ db, powersync } = await openTestDatabase());
  freed = [];
});
afterEach(() => powersync.close());

const offer = (...names: string[]) =>
  names.map((name) => {
    const isPaper = name.endsWith('.pdf');
    const file: UploadedFile = {
      uri: `blob:${name}`,
      name,
      size: 4000,
      mimeType: isPaper ? 'application/pdf' : 'image/jpeg',
      type: isPaper ? 'document' : 'image',
      readStart: async () => new Uint8Array(),
      // Records each release, so that a test can tell that files are let go whether they were
      // added or not.
      letGo: () => freed.push(name),
    };
    // The id follows from the name, so offering one name twice gives two files with the same
    // document id.
    return { id: `id-${name}`, file };
  });

/** A device whose engine stages files by `stage`. */
const deviceWith = (stage: (uri: string) => Promise<void>, more: Partial<AddingDevice> = {}) => {
  const sent: string[] = [];
  const forgotten: string[] = [];
  // 8 GiB is above the limit of 3, so three files are worked on at once unless a test gives
  // another size.
  const device: AddingDevice = {
    db,
    memoryBytes: 8 * GIB,
    ensureDocuments: async () => ({
      stageUpload: (_id, uri) => stage(uri),
      enqueueUpload: async (id) => void sent.push(id),
      forgetFiles: async (ids) => void forgotten.push(...ids),
    }),
    getSessionId: async () => 'tablet',
    makeThumbnail: async () => picture,
    readTakenAt: async () => null,
    ...more,
  };
  return { device, sent, forgotten };
};
/**
 * The latest comes first, as in the lists of the application. Each file is dated a millisecond
 * before the previous one, so this order is that of the choice.
 */
const stored = () => db.selectFrom('patient_documents').selectAll().orderBy('created_at', 'desc').execute();
const names = async () => (await stored()).map(({ name }) => name);
const ignore = () => {};

it('keeps the order of a series, whichever photo is ready first', async () => {
  const series = Array.from({ length: 12 }, (_, index) => `${index + 1}.jpg`);
  // The first photo takes 20 ms and the others 1 ms, so later ones overtake it on the two other
  // workers. Only the dates can then restore the order.
  const { device, sent } = deviceWith((uri) => pause(uri === 'blob:1.jpg' ? 20 : 1));
  expect(await addPatientDocuments(device, offer(...series), place, ignore)).toEqual([]);
  expect(await names()).toEqual(series);
  const files = await db.selectFrom('files').selectAll().orderBy('created_at', 'desc').execute();
  expect(files.map(({ id }) => id)).toEqual((await stored()).map(({ file_id }) => file_id));
  // Both sides are sorted, because files are sent in the order in which they become ready.
  expect(sent.toSorted()).toEqual(files.map(({ id }) => id).toSorted());
  expect(freed.length).toBe(12);
});

it('adds the files that are ready while another one is stuck', async () => {
  // The promise never settles and holds one of the three workers, while the other two take the
  // remaining files.
  const { device } = deviceWith((uri) => (uri.includes('stuck') ? new Promise(() => {}) : Promise.resolve()));
  void addPatientDocuments(device, offer('a.jpg', 'stuck.jpg', 'b.jpg', 'c.pdf'), place, ignore);
  await expect.poll(names).toEqual(['a.jpg', 'b.jpg', 'c.pdf']);
  // Files that are chosen later don't wait for the stuck one.
  await addPatientDocuments(device, offer('d.jpg'), place, ignore);
  expect(await names()).toContain('d.jpg');
});

// An unknown size becomes NaN, which is not greater than the limit, so it counts as little memory,
// just as 2 GiB does. 4 GiB exceeds it and allows three.
it.each([
  [undefined, 1],
  [2 * GIB, 1],
  [4 * GIB, 3],
])('with %s bytes of memory, decodes no more photos at once than %i', async (memoryBytes, expected) => {
  let [decoding, most] = [0, 0];
  const makeThumbnail = async () => {
    most = Math.max(most, ++decoding);
    // Without a pause each call would end before another could begin, and `most` would stay at 1
    // even with three workers.
    await pause(5);
    decoding--;
    return picture;
  };
  const { device } = deviceWith(async () => {}, { memoryBytes, makeThumbnail });
  await addPatientDocuments(device, offer('a.jpg', 'b.jpg', 'c.jpg', 'd.jpg', 'e.jpg'), place, ignore);
  expect([most, (await names()).length]).toEqual([expected, 5]);
});

it('reports the files that could not be stored, with the reason, and adds the others', async () => {
  const { device } = deviceWith(async (uri) => {
    // The name of the exception marks a full device; the plain error below falls under the general
    // reason.
    if (uri.includes('large')) throw new DOMException('No room', 'QuotaExceededError');
    if (uri.includes('gone')) throw new Error('The card was taken out');
  });
  const settled: [string, boolean][] = [];
  const files = offer('large.jpg', 'gone.jpg', 'good.jpg');
  const rejected = await addPatientDocuments(device, files, place, ({ id }, isAdded) => settled.push([id, isAdded]));
  expect(rejected).toEqual([
    { name: 'large.jpg', reason: 'device_storage_full' },
    { name: 'gone.jpg', reason: 'stage_failed' },
  ]);
  expect(await names()).toEqual(['good.jpg']);
  // Compared as an object, since the order in which files settle depends on the workers.
  expect(Object.fromEntries(settled)).toEqual({ 'id-large.jpg': false, 'id-gone.jpg': false, 'id-good.jpg': true });
  expect(freed.toSorted()).toEqual(['gone.jpg', 'good.jpg', 'large.jpg']);
});

it('forgets the bytes of a file whose document could not be inserted', async () => {
  const staged: string[] = [];
  const { device, forgotten, sent } = deviceWith(async (uri) => void staged.push(uri));
  // Both copies are staged under file ids of their own, but the second insert meets an existing
  // document id. Hence 2 staged, 1 forgotten and 1 sent.
  const twice = [...offer('a.jpg'), ...offer('a.jpg')];
  const rejected = await addPatientDocuments(device, twice, place, ignore);
  expect([rejected, staged.length, forgotten.length, sent.length]).toEqual([
    [{ name: 'a.jpg', reason: 'stage_failed' }],
    2,
    1,
    1,
  ]);
});

it('adds no document when there is no engine to upload its file', async () => {
  const noEngine = async () => {
    throw new Error('No engine');
  };
  // The engine is asked for before anything is staged, so this failure leaves no bytes to forget
  // and is reported like any other.
  const { device } = deviceWith(async () => {}, { ensureDocuments: noEngine });
  const rejected = await addPatientDocuments(device, offer('a.jpg'), place, ignore);
  expect([rejected, await names()]).toEqual([[{ name: 'a.jpg', reason: 'stage_failed' }], []]);
});

it('makes thumbnails of photos only, and adds a photo without one where that fails', async () => {
  const { device } = deviceWith(async () => {}, {
    // This would return a picture for `c.pdf` as well, so the missing thumbnail there shows that
    // it was never asked. Its status is "failed" all the same, as for the photo that can't be
    // decoded.
    makeThumbnail: async ({ file }) => (file.name.includes('odd') ? null : picture),
    readTakenAt: async () => '2024-05-01T07:20:30.000Z',
  });
  await addPatientDocuments(device, offer('a.jpg', 'odd.jpg', 'c.pdf'), place, ignore);
  expect(await stored()).toMatchObject([
    {
      thumbnail_base64: 'AAAA',
      thumbnail_mime_type: 'image/jpeg',
      thumbnail_width: 220,
      thumbnail_generation_status: 'succeeded',
      taken_at: '2024-05-01T07:20:30.000Z',
      treatment_id: 'canal',
    },
    { thumbnail_base64: null, thumbnail_generation_status: 'failed' },
    { thumbnail_base64: null, thumbnail_generation_status: 'failed' },
  ]);
});
