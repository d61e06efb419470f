import { expect, it } from 'vitest';
import { readTakenAt } from './readTakenAt';

/** The beginning of a JPEG with what a camera notes there: only when the photo was taken. */
const photoOf = (clock: string) => {
  const notes = Buffer.alloc(8 + 18 + 18 + 20);
  const entry = (at: number, [tag, type, count, value]: number[]) => {
    notes.writeUInt16BE(1, at);
    notes.writeUInt16BE(tag ?? 0, at + 2);
    notes.writeUInt16BE(type ?? 0, at + 4);
    notes.writeUInt32BE(count ?? 0, at + 6);
    notes.writeUInt32BE(value ?? 0, at + 10);
  };
  notes.write('MM\0*');
  notes.writeUInt32BE(8, 4);
  entry(8, [0x8769, 4, 1, 26]);
  entry(26, [0x9003, 2, 20, 44]);
  notes.write(`${clock}\0`, 44);
  const length = Buffer.alloc(2);
  length.writeUInt16BE(notes.length + 8);
  return Buffer.concat([
    Buffer.from([0xff, 0xd8, 0xff, 0xe1]),
    length,
    Buffer.from('Exif\0\0'),
    notes,
    Buffer.from([0xff, 0xd9]),
  ]);
};

const read = (bytes: Buffer, type: 'image' | 'document' = 'image') =>
  readTakenAt({ type, readStart: async (length) => new Uint8Array(bytes.subarray(0, length)) });

it("reads when a photo was taken, by the clock of the device's place", async () => {
  expect(await read(photoOf('2024:05:01 10:20:30'))).toBe(new Date(2024, 4, 1, 10, 20, 30).toISOString());
});

it.each([
  ['a camera whose clock was never set', photoOf('0000:00:00 00:00:00')],
  ['a picture without notes', Buffer.from([0xff, 0xd8, 0xff, 0xd9])],
  ['a damaged one', Buffer.from('nothing')],
])('knows no time of %s', async (_, bytes) => {
  expect(await read(bytes)).toBeNull();
});
