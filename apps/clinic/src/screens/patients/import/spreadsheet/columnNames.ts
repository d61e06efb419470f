import { foldText } from '@quorvelane/domain/arabic';

export type ColumnKey =
  | 'name'
  | 'firstName'
  | 'lastName'
  | 'phone'
  | 'email'
  | 'address'
  | 'note'
  | 'dateOfBirth'
  | 'gender'
  | 'orgLocalId'
  | 'rowNumber';

/** A column of a clinic's list. What stands in one without a `key` goes into the patient's note, below its header. */
export type Column = { header: string; key?: ColumnKey };

const withoutGaps = (text: string) => foldText(text).replace(/[\s._-]+/g, '');

/** Matches whole headers, whatever their blanks and spelling. */
const whole = (names: string) => new RegExp(`^(?:${withoutGaps(names)})$`);

const contains = (words: string) => new RegExp(foldText(words));

/** The first match counts. */
const NAMES: readonly (readonly [ColumnKey, RegExp])[] = [
  ['name', whole('المريض|(الاسم|اسم( المريض)?)( الكامل| بالكامل| الثنائي| الثلاثي| الرباعي)?|اسماء المرضى')],
  ['name', whole('الاسم و(الكنية|النسبة|الشهرة|العائلة)|(full |patient )?name|patient')],
  ['firstName', whole('الاسم الأول|first name')],
  ['lastName', whole('الاسم الأخير|(last|family) name|الكنية|(اسم )?العائلة')],
  ['phone', whole('tel|cell')],
  ['phone', contains('جوال|هاتف|تلفون|موبايل|خليوي|محمول|واتس|أرضي|ثابت|phone|mobile|whatsapp')],
  ['email', whole('البريد( الإلكتروني)?|(ال)?ايميل|e?mail( address)?')],
  ['address', whole('العنوان|(عنوان )?السكن|(home )?address')],
  ['note', whole('ملاحظات|notes?')],
  ['dateOfBirth', whole('dob|birth(day|date|year)|(date|year) of birth')],
  ['dateOfBirth', contains('ميلاد|ولادة|مواليد')],
  ['gender', whole('الجنس|gender|sex')],
  [
    'orgLocalId',
    whole(
      '(ال)?ملف|رقم (الملف|الإضبارة|المريض|امريض|الريض|التعريف|السجل|القيد)|الرقم( التعريفي)?|المعرف|كود( المريض)?',
    ),
  ],
  ['orgLocalId', whole('(patient )?(file|chart|record|internal|card)(no|number|#)?|patient (id|code|number|#)')],
  ['orgLocalId', whole('id|code|ref(erence)?(no|number|#)?|org local id|internal id')],
  ['rowNumber', whole('م|ت|ر م|ر ت|(ال)?(رقم )?(ال)?(تسلسل|تسلسلي|متسلسل|مسلسل)|s/?no?|(sr|serial)(no|number)?|#')],
];

const ANY_NUMBER = whole('رقم|n[°º]?|№|nr|no|num|number');

/** Whether a header says no more than that numbers stand below. */
export const isOfNumbers = (header: string) => ANY_NUMBER.test(withoutGaps(header));

/** "عدد" may also be how many of something a patient has. */
const COUNT = whole('عدد|(ال)?ترتيب');

/** Whether there may be row numbers below a header. Numbers below any other belong to the patients. */
export const maySayRowNumber = (header: string) =>
  !header || findColumnKey(header) === 'rowNumber' || isOfNumbers(header) || COUNT.test(withoutGaps(header));

const CARD = whole('(رقم )?(ال)?بطاقة');

/** Whether a header may mean a clinic's paper cards. It may also mean identity cards, whose numbers are longer. */
export const isOfCards = (header: string) => CARD.test(withoutGaps(header));

/** What stands before the sum below a list, or in place of a name. */
const TOTAL = whole('(ال)?(مجموع|اجمالي|محصلة)( (ال)?(كلي|عام|نهائي|مرضى))?|عدد المرضى|(grand |sub ?)?totals?|sum');

/** Whether a cell says that its row is the sum of the others: "المجموع", "الإجمالي: 120". */
export const isTotal = (text: string) =>
  text.length <= MAX_HEADER_LENGTH && TOTAL.test(withoutGaps(text).replace(/[:=\d]+$/, ''));

/** Additions to a header, as in "الاسم *" and "الجنس (ذكر/أنثى)". */
const HINT = /\(.*\)|[*:]/g;

/** A text that is longer is no name of a column. */
const MAX_HEADER_LENGTH = 100;

/** What a column holds, by its header; undefined for an unknown one. */
export const findColumnKey = (header: string): ColumnKey | undefined => {
  if (!header || header.length > MAX_HEADER_LENGTH) return undefined;
  const spellings = [withoutGaps(header), withoutGaps(header.replace(HINT, '')), foldText(header)];
  return NAMES.find(([, name]) => spellings.some((spelling) => name.test(spelling)))?.[0];
};
