/*
 * Checks how a barcode's content is split into text fields and binary rest, how the birth field is
 * taken apart, and when a code counts as an identity card. Cards are written as text and turned
 * into bytes by latin1ToBytes, which the last test covers by itself.
 */
import { expect, it } from 'vitest';
import { latin1ToBytes } from './latin1ToBytes';
import { parsePdf417 } from './parsePdf417';

const parse = (text: string) => parsePdf417(latin1ToBytes(text).bytes);
/**
 * The control character \x01 ends the text, so the separator after it must not produce another
 * field.
 */
const MACHINE_PART = '\x01\x80#\xff';

it('reads the text fields of a card, and returns the binary rest as bytes', () => {
  const card = parse(`سلمى  نور الهدى # الخطيب#أحمد#هدى#ريف دمشق 5-3-1990 #00123#AB${MACHINE_PART}`);
  expect(card).toMatchObject({
    kind: 'syrian-civil-id',
    fields: {
      firstName: 'سلمى',
      middleName: 'نور الهدى',
      familyName: 'الخطيب',
      fatherName: 'أحمد',
      motherName: 'هدى',
      placeOfBirth: 'ريف دمشق',
      dateOfBirth: '5-3-1990',
      dateOfBirthIso: '1990-03-05',
      civilIdNumber: '00123',
      fullName: 'سلمى نور الهدى الخطيب',
    },
  });
  // AB looks like text but follows the last separator before the control character, so it belongs
  // to the rest.
  expect(card.tailBytes).toEqual(latin1ToBytes(`AB${MACHINE_PART}`).bytes);
});

it.each([
  ['حلب 31-2-1990', 'حلب', '1990-02-31'],
  ['5-3-1990', '', '1990-03-05'],
  ['حلب 1990-3-5', 'حلب 1990-3-5', null],
  ['حلب 5/3/1990', 'حلب 5/3/1990', null],
  ['حلب', 'حلب', null],
])('splits "%s" into the place "%s" and the date %s', (birth, placeOfBirth, dateOfBirthIso) => {
  expect(parse(`#الخطيب###${birth}#1`).fields).toMatchObject({ firstName: '', placeOfBirth, dateOfBirthIso });
});

// In the second row the split falls before '12', leaving five fields, one too few. In the third, a
// separator at position 0 is not used for splitting, so '#a' remains and gives two.
it.each([
  ['six fields and an empty one', 'a#b#c#d#e#f#', 'syrian-civil-id', 7],
  ['an id number that runs into the binary part', `a#b#c#d#e#12\x01`, 'unknown', 5],
  ['a leading separator', '#a\x01b#c#d#e#f#g', 'unknown', 2],
  ['a parcel’s code', '[)>\x1e01\x1d0296123', 'unknown', 1],
  ['nothing', '', 'unknown', 1],
])('tells an identity card from other codes: %s', (_name, text, kind, fieldCount) => {
  const result = parse(text);
  expect([result.kind, result.rawFields.length]).toEqual([kind, fieldCount]);
});

it('restores the bytes of text that was decoded as Arabic, and marks it as lossy', () => {
  expect(latin1ToBytes('\xd3\xe1')).toEqual({ bytes: Uint8Array.of(0xd3, 0xe1), lossy: false });
  // These letters lie beyond 255 and are looked up in the reverse table, so the text is marked
  // lossy although both bytes are recovered.
  expect(latin1ToBytes('سل')).toEqual({ bytes: Uint8Array.of(0xd3, 0xe1), lossy: true });
});
