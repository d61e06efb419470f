/*
 * Builds small JPEGs by hand and runs them through `readTakenAt`, to check the local-time reading
 * and the cases that give null. `read` plays the uploaded file, and hands out no more bytes than
 * were asked for.
 */
import { expect, it } from 'vitest';
import { readTakenAt } from './readTakenAt';

/** The beginning of a JPEG whose Exif data says only when the photo was taken. */
const photoOf = (clock: string) => {
  // A header of 8 bytes, two directories of 18 (a 2-byte count, one entry of 12, 4 zero bytes for
  // "no next directory") and 20 for the text. They begin at 0, 8, 26 and 44, the offsets used
  // below.
  const exif = Buffer.alloc(8 + 18 + 18 + 20);
  const entry = (at: number, [tag, type, count, value]: number[]) => {
    exif.writeUInt16BE(1, at);
    exif.writeUInt16BE(tag ?? 0, at + 2);
    exif.writeUInt16BE(type ?? 0, at + 4);
    exif.writeUInt32BE(count ?? 0, at + 6);
    exif.writeUInt32BE(value ?? 0, at + 10);
  };
  exif.write('MM\0*');
  exif.writeUInt32BE(8, 4);
  entry(8, [0x8769, 4, 1, 26]);
  entry(26, [0x9003, 2, 20, 44]);
  exif.write(`${clock}\0`, 44);
  const length = Buffer.alloc(2);
  // The length counts its own 2 bytes and the 6 of `Exif\0\0` too: 64 + 8 = 72.
  length.writeUInt16BE(exif.length + 8);
  return Buffer.concat([
    Buffer.from([0xff, 0xd8, 0xff, 0xe1]),
    length,
    Buffer.from('Exif\0\0'),
    exif,
    Buffer.from([0xff, 0xd9]),
  ]);
};

const read = (bytes: Buffer, type: 'image' | 'document' = 'image') =>
  readTakenAt({ type, readStart: async (length) => new Uint8Array(bytes.subarray(0, length)) });

it('reads when a photo was taken, in local time', async () => {
  expect(await read(photoOf('2024:05:01 10:20:30'))).toBe(new Date(2024, 4, 1, 10, 20, 30).toISOString());
});

it.each([
  ['a photo by a camera whose clock was never set', photoOf('0000:00:00 00:00:00')],
  ['a picture without Exif data', Buffer.from([0xff, 0xd8, 0xff, 0xd9])],
  ['a damaged picture', Buffer.from('nothing')],
])('gives null for %s', async (_, bytes) => {
  expect(await read(bytes)).toBeNull();
});
