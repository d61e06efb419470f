/**
 * Writes ordinal numbers, as words in Arabic and as digits with a suffix elsewhere. The lists hold
 * 1 to 10 in order, so `n - 1` is the index; 0 or 11 finds no entry and is written as a plain
 * number.
 */
const words = {
  masculine: {
    definite: ['الأول', 'الثاني', 'الثالث', 'الرابع', 'الخامس', 'السادس', 'السابع', 'الثامن', 'التاسع', 'العاشر'],
    indefinite: ['أول', 'ثانٍ', 'ثالث', 'رابع', 'خامس', 'سادس', 'سابع', 'ثامن', 'تاسع', 'عاشر'],
  },
  feminine: {
    definite: [
      'الأولى',
      'الثانية',
      'الثالثة',
      'الرابعة',
      'الخامسة',
      'السادسة',
      'السابعة',
      'الثامنة',
      'التاسعة',
      'العاشرة',
    ],
    indefinite: ['أولى', 'ثانية', 'ثالثة', 'رابعة', 'خامسة', 'سادسة', 'سابعة', 'ثامنة', 'تاسعة', 'عاشرة'],
  },
} as const;

export type OrdinalOptions = { gender?: keyof typeof words; definite?: boolean };
export type OrdinalFormatter = (n: number, options?: OrdinalOptions) => string;

/** "الأول" for 1, in the wanted gender; a number beyond ten stays a number. */
export const arabicOrdinal: OrdinalFormatter = (n, { gender = 'masculine', definite = true } = {}) =>
  words[gender][definite ? 'definite' : 'indefinite'][n - 1] ?? new Intl.NumberFormat('ar-SY').format(n);

/**
 * The keys are plural categories, not numbers. In English, 1 and 21 are `one` and give "1st" and
 * "21st", whereas 11, 12 and 13 are `other` and take the "th" of the fallback.
 */
const suffixes: Partial<Record<Intl.LDMLPluralRule, string>> = { one: 'st', two: 'nd', few: 'rd' };

export const createOrdinalFormatter = (locale: string): OrdinalFormatter => {
  if (locale.startsWith('ar')) return arabicOrdinal;
  const rules = new Intl.PluralRules(locale, { type: 'ordinal' });
  return (n) => `${n}${suffixes[rules.select(n)] ?? 'th'}`;
};
