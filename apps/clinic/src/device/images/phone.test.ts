/*
 * Tests `canDrawWhole` with the first bytes of picture files, put together here by hand so that
 * their headers name a chosen size. Each case writes its bytes into a cache file and passes on
 * only that file's address, so the answer has to come from reading the header.
 */
import { File, Paths } from 'expo-file-system';
import { expect, it, vi } from 'vitest';
import { canDrawWhole } from './index.ts';

vi.mock('expo-file-system', () => import('../files/fixtures/expoFileSystem'));
// Empty modules are enough as long as the tested path calls none of them: Vitest throws when an
// export is read that a mock doesn't have.
vi.mock('expo-image-manipulator', () => ({}));
vi.mock('expo-image-picker', () => ({}));
vi.mock('../systemSheets', () => ({}));

/** The beginnings of pictures without any Exif data. */
const jpegOf = (width: number, height: number) => {
  // The length of 17 counts itself but not the two marker bytes, which makes 19 in all. JPEG puts
  // the height before the width.
  const frame = Buffer.from([0xff, 0xc0, 0, 17, 8, 0, 0, 0, 0, 3, 1, 0x11, 0, 2, 0x11, 1, 3, 0x11, 1]);
  frame.writeUInt16BE(height, 5);
  frame.writeUInt16BE(width, 7);
  return Buffer.concat([Buffer.from([0xff, 0xd8]), frame, Buffer.from([0xff, 0xda, 0, 12]), Buffer.alloc(64)]);
};
const pngOf = (width: number, height: number) => {
  // Four bytes each of length and type, 13 of data and four for a checksum, which stays zero here.
  const header = Buffer.alloc(25);
  header.writeUInt32BE(13, 0);
  header.write('IHDR', 4);
  header.writeUInt32BE(width, 8);
  header.writeUInt32BE(height, 12);
  header.set([8, 0], 16);
  return Buffer.concat([Buffer.from('89504e470d0a1a0a', 'hex'), header, Buffer.alloc(64)]);
};
const bitmapOf = (width: number, height: number) => {
  const header = Buffer.alloc(54);
  header.write('BM');
  header.writeInt32LE(width, 18);
  // A signed number, since a bitmap stored from its top row down has a negative height: -1536
  // still means 1536 rows.
  header.writeInt32LE(height, 22);
  return header;
};
/**
 * The fixed part ends in the middle of a byte, after 29 hex digits, so each start needs an odd
 * number of digits. Otherwise `Buffer.from` would drop the last one.
 */
const webpOf = (start: string) => Buffer.from(`52494646000000005745425056503${start}`, 'hex');

it.each([
  ['an X-ray', jpegOf(2976, 1536), true],
  ['an X-ray without losses', pngOf(2976, 1536), true],
  ['an X-ray of an older machine', bitmapOf(2976, -1536), true],
  ['a bitmap of 50 megapixels', bitmapOf(8160, 6120), false],
  ['a WebP picture', webpOf('820ea1f000030c4039d012aa00b0006'), true],
  ['a WebP picture of 50 megapixels', webpOf('820d0050200305f409d012ae01fe817'), false],
  ['a WebP picture without losses', webpOf('84cda0000002f9fcb7f0107508154'), true],
  ['a WebP picture of 50 megapixels without losses', webpOf('84c140000002fdfdff90507508154'), false],
  ['a transparent WebP picture', webpOf('8580a000000100000009f0b00ff0500414c'), true],
  ['a transparent WebP picture of 50 megapixels', webpOf('8580a00000010000000df1f00e71700414c'), false],
  ['a photo of 50 megapixels, with which Android would end the application', jpegOf(8160, 6120), false],
  ['a file whose size nobody can tell', Buffer.from('nothing'), false],
])('tells whether a phone can draw all pixels of %s', async (_what, bytes, canDraw) => {
  const file = new File(Paths.cache, 'picture');
  file.write(new Uint8Array(bytes));
  expect(await canDrawWhole(file.uri)).toBe(canDraw);
});
