/** What is counted: one of it and two of it are said without a number. */
type Words = Readonly<Record<'one' | 'two' | 'few' | 'many' | 'other', string>>;

let plurals: Intl.PluralRules | undefined;

/**
 * A number of things as Arabic counts them.
 *
 *     sayCount(3, { one: 'مريض واحد', two: 'مريضان', few: 'مرضى', many: 'مريضًا', other: 'مريض' }) // '3 مرضى'
 */
export const sayCount = (count: number, words: Words, format: (count: number) => string = String): string => {
  plurals ??= new Intl.PluralRules('ar');
  const rule = plurals.select(count);
  if (rule === 'one' || rule === 'two') return words[rule];
  return `${format(count)} ${rule === 'zero' ? words.other : words[rule]}`;
};
