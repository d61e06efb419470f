/*
 * Encodes one short text in several ways and expects the same text back, from the short reader and
 * from the one that works in pieces.
 */
import { expect, test } from 'vitest';
import { decodeFile, decodeText } from './decodeText';

const TEXT = 'FN:منى 1\r\n';
const utf8 = [...new TextEncoder().encode(TEXT)];
const utf16 = [...TEXT].flatMap((letter) => [letter.charCodeAt(0) & 0xff, letter.charCodeAt(0) >> 8]);
/**
 * `at ^ 1` swaps neighbours: 0 with 1, 2 with 3.
 */
const swapped = utf16.map((_, at) => utf16[at ^ 1] as number);

test.each([
  ['UTF-8', utf8],
  ['UTF-8 with its mark', [0xef, 0xbb, 0xbf, ...utf8]],
  ['UTF-16', utf16],
  ['UTF-16 with its mark', [0xff, 0xfe, ...utf16]],
  ['UTF-16 the other way round', [0xfe, 0xff, ...swapped]],
  ['Windows-1256', [0x46, 0x4e, 0x3a, 0xe3, 0xe4, 0xec, 0x20, 0x31, 0x0d, 0x0a]],
])('reads %s', (_, bytes) => {
  expect(decodeText(Uint8Array.from(bytes))).toBe(TEXT);
});

test('one damaged letter spoils no other', () => {
  // A lone first byte of a two-byte letter: one broken character against three whole Arabic ones,
  // so the text still counts as UTF-8.
  expect(decodeText(Uint8Array.from([...utf8, 0xd9]))).toBe(`${TEXT}\ufffd`);
});

test.each([
  ['UTF-8', utf8],
  ['UTF-16 with its mark', [0xff, 0xfe, ...utf16]],
  ['UTF-16 the other way round', swapped],
])('reads a long file in %s', async (_, [...bytes]) => {
  const mark = bytes[0] === 0xff ? 2 : 0;
  // The mark may stand only at the very front. In UTF-16 this makes 600,000 bytes, hence three
  // pieces.
  const repeated = Array.from({ length: 30_000 }, () => bytes.slice(mark)).flat();
  const text = await decodeFile(Uint8Array.from([...bytes.slice(0, mark), ...repeated]));
  expect(text === TEXT.repeat(30_000)).toBe(true);
});
