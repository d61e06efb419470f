/*
 * Takes the renditions of one user through empty, filled, partly cleared, cleared and closed. Each
 * step builds on the state that the one before left.
 */
import { afterEach, expect, it } from 'vitest';
import { makeNodeDevice } from './fixtures/makeNodeDevice';
import { clearRenditionCache, measureRenditionCache, readRenditionUri, renditionTarget } from './renditionCache';

const device = makeNodeDevice();
afterEach(() => device.remove());

it('keeps renditions, counts them and clears them away', async () => {
  const files = device.openUserFiles('rana');
  // Piping closes the target after the content, and the rendition doesn't exist before that.
  const keep = async (fileId: string, content: string) =>
    new Blob([content]).stream().pipeTo(await renditionTarget(files, fileId));
  expect(await measureRenditionCache(files)).toEqual({ bytes: 0, files: 0 });

  await keep('x-ray', 'twelve bytes');
  await keep('empty', '');
  expect(await readRenditionUri(files, 'x-ray')).toMatch(/^file:.*x-ray$/);
  // A rendition of 0 bytes has no address, yet it counts as a file when measured.
  expect(await readRenditionUri(files, 'empty')).toBeNull();
  expect(await readRenditionUri(files, 'unknown')).toBeNull();
  expect(await measureRenditionCache(files)).toEqual({ bytes: 12, files: 2 });

  // The system may refuse to remove a file.
  const { remove } = files.renditions;
  const stubborn = async (key: string) => (key === 'x-ray' ? Promise.reject(new Error('In use')) : remove(key));
  // Only the empty rendition goes, which frees 0 bytes; the next call still finds the 12.
  expect(await clearRenditionCache({ renditions: { ...files.renditions, remove: stubborn } })).toBe(0);
  expect(await clearRenditionCache(files)).toBe(12);
  expect(await readRenditionUri(files, 'x-ray')).toBeNull();

  await files.close();
  // Once closed, the listing fails: measuring then gives null, while clearing takes it for an
  // empty list.
  expect(await measureRenditionCache(files)).toBeNull();
  expect(await clearRenditionCache(files)).toBe(0);
});
