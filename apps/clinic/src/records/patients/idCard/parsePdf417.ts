import { decodeCp1256 } from '#/utils/decodeCp1256';

/** The data in the barcode of a Syrian identity card. */
export type SyrianIdFields = {
  firstName: string;
  /** All other given names. */
  middleName: string;
  familyName: string;
  fatherName: string;
  motherName: string;
  placeOfBirth: string;
  /** As on the card: "5-3-1990". */
  dateOfBirth: string | null;
  /** "1990-03-05". Not validated: the day may not exist. */
  dateOfBirthIso: string | null;
  civilIdNumber: string;
  fullName: string;
};

export type Pdf417ParseResult = {
  rawFields: string[];
  rawBytes: Uint8Array;
  headerBytes: Uint8Array;
  tailBytes: Uint8Array;
  /** Whether the bytes were reconstructed with losses, so that some letters may be wrong. */
  byteRecoveryLossy: boolean;
} & ({ kind: 'syrian-civil-id'; fields: SyrianIdFields } | { kind: 'unknown'; fields: Partial<SyrianIdFields> });

const SEPARATOR = '#';
const SEPARATOR_BYTE = SEPARATOR.charCodeAt(0);
const TEXT_CONTROLS: ReadonlySet<number> = new Set([...'\t\n\r'].map((character) => character.charCodeAt(0)));
const MIN_FIELDS = 6;
const BIRTH_DATE = /([0-9]{1,2})-([0-9]{1,2})-([0-9]{4})\s*$/;

/**
 * Splits a card's text from the binary data after it. That data may begin with bytes that look like text, so the split
 * is at the last separator before the first control character.
 */
export const splitHeaderTail = (bytes: Uint8Array) => {
  const control = bytes.findIndex((byte) => byte < 32 && !TEXT_CONTROLS.has(byte));
  if (control === -1) return { headerBytes: bytes, tailBytes: bytes.subarray(bytes.length) };
  const separator = bytes.subarray(0, control).lastIndexOf(SEPARATOR_BYTE);
  return separator > 0
    ? { headerBytes: bytes.subarray(0, separator), tailBytes: bytes.subarray(separator + 1) }
    : { headerBytes: bytes.subarray(0, control), tailBytes: bytes.subarray(control) };
};

export const buildSyrianFields = (rawFields: readonly string[]): SyrianIdFields | null => {
  if (rawFields.length < MIN_FIELDS) return null;
  const [givenNames = '', familyName = '', fatherName = '', motherName = '', birth = '', civilIdNumber = ''] =
    rawFields;
  const [firstName = '', ...middleNames] = givenNames.split(/\s+/).filter(Boolean);
  const middleName = middleNames.join(' ');
  const found = BIRTH_DATE.exec(birth);
  const [, day = '', month = '', year = ''] = found ?? [];
  return {
    firstName,
    middleName,
    familyName,
    fatherName,
    motherName,
    placeOfBirth: found ? birth.slice(0, found.index).trim() : birth,
    dateOfBirth: found && `${day}-${month}-${year}`,
    dateOfBirthIso: found && `${year}-${month.padStart(2, '0')}-${day.padStart(2, '0')}`,
    civilIdNumber,
    fullName: [firstName, middleName, familyName].filter(Boolean).join(' '),
  };
};

/** Parses the content of a PDF417 barcode. Only those of Syrian identity cards are understood. */
export const parsePdf417 = (rawBytes: Uint8Array, { byteRecoveryLossy = false } = {}): Pdf417ParseResult => {
  const parts = splitHeaderTail(rawBytes);
  const rawFields = decodeCp1256(parts.headerBytes)
    .split(SEPARATOR)
    .map((field) => field.trim());
  const fields = buildSyrianFields(rawFields);
  const read = { rawFields, rawBytes, ...parts, byteRecoveryLossy };
  return fields ? { ...read, kind: 'syrian-civil-id', fields } : { ...read, kind: 'unknown', fields: {} };
};
