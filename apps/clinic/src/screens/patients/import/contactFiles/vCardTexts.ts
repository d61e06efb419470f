import { nameGender } from '#/records/patients/nameGender';
import { decodeText } from '#/utils/decodeText';
import { joinNote } from '../joinNote';
import { readBirthdays } from './readBirthdays';
import type { VCard, VCardProperty } from './readVCards';

/** Decodes adjacent bytes together, since an Arabic letter consists of several. */
const decodeQuotedPrintable = (text: string) =>
  text.replace(/(?:=[\dA-F]{2})+/gi, (letters) =>
    decodeText(Uint8Array.from(letters.slice(1).split('='), (byte) => Number.parseInt(byte, 16))),
  );

const decode = (value: string, { isQuotedPrintable }: VCardProperty) =>
  (isQuotedPrintable ? decodeQuotedPrintable(value) : value)
    .replace(/\\([\\,;:n])/gi, (_, escaped) => (/n/i.test(escaped) ? '\n' : escaped))
    .replace(/\r\n?/g, '\n')
    .trim();

/** The texts of all properties with this name. */
export const textsOf = (card: VCard, name: string) =>
  (card.get(name) ?? []).map((property) => decode(property.value, property)).filter(Boolean);

/** The parts of a name or an address, each in its place. */
const partsOf = (property: VCardProperty) => property.value.split(/(?<!\\);/).map((part) => decode(part, property));

/** Phones store the middle one of three words as an additional name: here it belongs to the first name. */
export const structuredNameOf = (card: VCard) => {
  const [familyName = '', ...givenNames] = (card.get('n') ?? []).flatMap(partsOf).slice(0, 3);
  const [firstName, lastName] = [givenNames.filter(Boolean).join(' '), familyName].filter(Boolean);
  return { firstName, lastName };
};

export const phoneNumbersOf = (card: VCard) => textsOf(card, 'tel').map((number) => number.replace(/^tel:/i, ''));

/** The parts of an address before its town: post-office box, further details and street. */
const STREET_PARTS = 3;

export const addressesOf = (card: VCard) => [
  ...new Set(
    (card.get('adr') ?? [])
      .map((property) => partsOf(property).slice(0, STREET_PARTS).filter(Boolean).join('\n'))
      .filter(Boolean),
  ),
];

/** The town and what follows it. */
const restOfAddress = (property: VCardProperty) => partsOf(property).slice(STREET_PARTS).filter(Boolean).join('، ');

const partsIn = (card: VCard, name: string) =>
  (card.get(name) ?? []).map((property) => partsOf(property).filter(Boolean).join('، '));

export const birthdaysOf = (card: VCard) => readBirthdays(textsOf(card, 'bday'));

/** The notes, and below them the details that have no other place in a patient's record. */
export const noteOf = (card: VCard, birthdays: readonly string[]) =>
  joinNote(textsOf(card, 'note'), {
    العنوان: (card.get('adr') ?? []).map(restOfAddress),
    'يُعرف باسم': textsOf(card, 'nickname'),
    'تاريخ الميلاد': birthdays,
    الجنس: textsOf(card, 'gender').map((gender) => nameGender(gender.toLowerCase())),
    'جهة العمل': partsIn(card, 'org'),
    المهنة: [...textsOf(card, 'title'), ...textsOf(card, 'role')],
  });
