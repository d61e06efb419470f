/*
 * Plain word lists for putting together made-up clinics: given names with a gender, family names,
 * cities, and the parts of a clinic's name. The Arabic text is there to be shown, while the Latin
 * form beside a person's name uses only lower-case letters without spaces, so it fits into an
 * address as it stands.
 */
import type { Enum } from '@quorvelane/domain/enums';

/** Names with what stands for them in an address. */
export const FIRST_NAMES: readonly (readonly [name: string, latin: string, gender: Enum<'user_gender'>])[] = [
  ['ريما', 'rima', 'f'],
  ['عبد الرحمن', 'abdulrahman', 'm'],
  ['آلاء', 'alaa', 'f'],
  ['جورج', 'george', 'm'],
  ['نسرين', 'nisrine', 'f'],
  ['حسّان', 'hassan', 'm'],
  ['لمى', 'lama', 'f'],
  ['أيهم', 'ayham', 'm'],
  ['سوسن', 'sawsan', 'f'],
  ['إلياس', 'elias', 'm'],
  ['هبة الله', 'hiba', 'f'],
  ['مازن', 'mazen', 'm'],
  ['بتول', 'batoul', 'f'],
];
/**
 * Eleven entries against thirteen given names: the two lengths share no factor, so walking both
 * lists in step gives 143 different pairs before one comes back.
 */
export const LAST_NAMES: readonly (readonly [name: string, latin: string])[] = [
  ['حدّاد', 'haddad'],
  ['السيّد', 'alsayed'],
  ['قبّاني', 'qabbani'],
  ['شيخ الأرض', 'sheikhalard'],
  ['نجّار', 'najjar'],
  ['الأتاسي', 'atassi'],
  ['العبد الله', 'alabdullah'],
  ['سلّوم', 'salloum'],
  ['الإدلبي', 'idlibi'],
  ['أبو زيد', 'abuzeid'],
  ['المالح', 'almaleh'],
];

export const CITIES = ['دمشق', 'حلب', 'حمص', 'اللاذقية', 'حماة', 'طرطوس', 'السويداء', 'درعا', 'دير الزور', 'إدلب'];

export const CLINIC_KINDS = ['عيادة', 'مركز'];
export const CLINIC_NAMES = [
  'الشفاء',
  'الابتسامة',
  'السنّ السليم',
  'الرازي',
  'ابن سينا',
  'الزهراء',
  'الفرات',
  'قاسيون',
  'بردى',
  'الميماس',
  'القلعة',
  'السلام',
  'الوفاء',
  'الريحان',
  'اللؤلؤة',
  'المدينة',
  'الحكمة',
  'النخبة',
  'العناية',
  'الندى',
  'الساحل',
  'الغوطة',
  'الأندلس',
  'الشام',
  'تدمر',
  'أوغاريت',
  'الربيع',
  'الفيحاء',
  'الشهباء',
  'البيان',
];
