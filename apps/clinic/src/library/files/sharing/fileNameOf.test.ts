/*
 * Checks the names that documents get as files: characters replaced or dropped, the id as
 * fallback, and the ending.
 */
import { expect, it } from 'vitest';
import { fileNameOf } from './fileNameOf';

/**
 * Five characters 40 times make 200, beyond the limit of 120. The ending takes 4 of those, which
 * leaves 116.
 */
const LETTERS = 'صورة '.repeat(40);

it.each([
  ['بانوراما 2024.png', 'image/png', 'بانوراما 2024.png'],
  ['a/b:c?.pdf', 'application/pdf', 'a-bc.pdf'],
  ['../..\\secret.PDF', 'application/pdf', '-..-secret.PDF'],
  ['..:?*', 'application/dicom', 'scan'],
  ['??.stl', 'model/stl', 'scan.stl'],
  // Names without an extension get that of the type.
  ['بانوراما', 'image/jpeg', 'بانوراما.jpg'],
  ['notes.final', 'application/pdf', 'notes.final.pdf'],
  [`${LETTERS}.pdf`, 'application/pdf', `${LETTERS.slice(0, 116)}.pdf`],
])('names the file of the document "%s"', (name, mimeType, fileName) => {
  expect(fileNameOf({ fileId: 'scan', name, mimeType })).toBe(fileName);
});
