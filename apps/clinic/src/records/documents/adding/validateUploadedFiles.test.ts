/*
 * Checks which type a file gets from its name and the system's word, and which files are then
 * refused, with what reason. `file` makes an offered file whose type is already resolved, and
 * `judge` reduces the result to names and reasons.
 */
import { MAX_UPLOAD_SIZE_BYTES } from '@quorvelane/domain/fileCollections';
import { expect, it } from 'vitest';
import { resolveUploadMimeType } from '#/library/files/documentTypes';
import { rejectionLabel, validateUploadedFiles } from './validateUploadedFiles';

const MIB = 1024 * 1024;
const file = (name: string, size = 1000, mimeType: string | null = null) => ({
  name,
  size,
  mimeType: resolveUploadMimeType(name, mimeType),
});
/**
 * Without `freeBytes`, space is no limit, so only type and size count.
 */
const judge = (files: ReturnType<typeof file>[], freeBytes: number | null = null) => {
  const { accepted, rejected } = validateUploadedFiles(files, { freeBytes });
  return { accepted: accepted.map(({ name }) => name), rejected: rejected.map(({ reason }) => reason) };
};

// A known extension wins over what the system says: `letter.pdf` stays a PDF though it is called
// an SVG. The system's type counts where the name tells nothing, as for `scan`; with neither, the
// general binary type is left.
it.each([
  ['photo.JPG', null, 'image/jpeg'],
  ['photo.jpg', 'application/octet-stream', 'image/jpeg'],
  ['x-ray.jpg', 'text/html', 'image/jpeg'],
  ['letter.pdf', 'image/svg+xml', 'application/pdf'],
  ['scan', 'image/png', 'image/png'],
  ['pdf', null, 'application/pdf'],
  ['page.html', 'text/html', 'text/html'],
  ['notes.txt', '', 'application/octet-stream'],
])('resolves the type of %s, which the system calls %s, to %s', (name, told, kept) => {
  expect(resolveUploadMimeType(name, told)).toBe(kept);
});

it.each([
  ['a film', file('film.mp4', 1000, 'video/mp4'), 'unsupported_type'],
  ['a program', file('setup.exe', 1000, 'application/x-msdownload'), 'unsupported_type'],
  ['a page', file('page.html', 1000, 'text/html'), 'unsupported_type'],
  ['a bitmap without a type', file('old.bmp'), 'unsupported_type'],
  ['an empty file', file('empty.pdf', 0), 'empty'],
  ['a file of a byte too many', file('scan.pdf', MAX_UPLOAD_SIZE_BYTES + 1), 'too_large'],
])('refuses %s', (_, offered, reason) => {
  // The second file shows that a refused one doesn't hold up those after it.
  expect(judge([offered, file('jaw.stl')])).toEqual({ accepted: ['jaw.stl'], rejected: [reason] });
});

it('accepts a file of the maximal size, and a bitmap with a type', () => {
  const files = [file('scan.pdf', MAX_UPLOAD_SIZE_BYTES), file('old.bmp', 1000, 'image/bmp')];
  expect(judge(files).accepted).toEqual(['scan.pdf', 'old.bmp']);
});

// Of 100 MiB, 32 are kept in reserve, which leaves 68. `a` and `b` take 60; `c` would make it 90
// and is refused; `d` makes it 65 and still fits.
it('rejects files that would fill the device beyond its reserve, but accepts a smaller one after them', () => {
  const files = [...['a', 'b', 'c'].map((name) => file(`${name}.pdf`, 30 * MIB)), file('d.pdf', 5 * MIB)];
  expect(judge(files, 100 * MIB)).toEqual({
    accepted: ['a.pdf', 'b.pdf', 'd.pdf'],
    rejected: ['device_storage_full'],
  });
  // With less free than the reserve, not even a single byte is accepted.
  expect(judge([file('small.pdf', 1)], 31 * MIB).accepted).toEqual([]);
});

it('says how large a file may be', () => {
  expect(rejectionLabel('too_large', String)).toBe('أكبر من 50 ميغابايت');
});
