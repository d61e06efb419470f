import { foldText } from '@quorvelane/domain/arabic';

export type ColumnKey =
  'name' | 'firstName' | 'lastName' | 'phone' | 'email' | 'address' | 'note' | 'dateOfBirth' | 'gender' | 'orgLocalId';

/** One without a key is known to the clinic alone, and kept as it is. */
export type Column = { header: string; key?: ColumnKey };

const withoutGaps = (text: string) => foldText(text).replace(/[\s._-]+/g, '');

/** Blanks and spelling don't matter. */
const whole = (names: string) => new RegExp(`^(?:${withoutGaps(names)})$`);

const contains = (words: string) => new RegExp(foldText(words));

/** The first that fits counts. */
const NAMES: readonly (readonly [ColumnKey, RegExp])[] = [
  ['name', whole('المريض|الاسم( الكامل)?|(full )?name|اسم المريض')],
  ['firstName', whole('الاسم الأول|first name')],
  ['lastName', whole('الاسم الأخير|(last|family) name|الكنية|(اسم )?العائلة')],
  ['phone', whole('phone( number)?|mobile|tel')],
  ['phone', contains('جوال|هاتف|تلفون|موبايل|أرضي|ثابت')],
  ['email', whole('البريد( الإلكتروني)?|e?mail')],
  ['address', whole('العنوان|address')],
  ['note', whole('ملاحظات|notes?')],
  ['dateOfBirth', whole('dob|birth(day|date|year)|(date|year) of birth')],
  ['dateOfBirth', contains('ميلاد|ولادة')],
  ['gender', whole('الجنس|gender|sex')],
  ['orgLocalId', whole('رقم (الملف|المريض|امريض|الريض|التعريف|السجل|القيد)|الرقم( التعريفي)?|المعرف|كود( المريض)?')],
  ['orgLocalId', whole('(patient )?(file|chart|record|internal) ?(no|number|#)?|patient ?(id|code|number|#)')],
  ['orgLocalId', whole('id|code|ref(erence)? ?(no|number|#)?|org local id|internal id')],
];

/** A text that is longer is no name of a column. */
const MAX_HEADER_LENGTH = 100;

/** What a column holds, by its header; nothing when only the clinic knows. */
export const findColumnKey = (header: string): ColumnKey | undefined => {
  if (!header || header.length > MAX_HEADER_LENGTH) return undefined;
  const spellings = [withoutGaps(header), foldText(header)];
  return NAMES.find(([, name]) => spellings.some((spelling) => name.test(spelling)))?.[0];
};
