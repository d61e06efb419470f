const PHRASES: Readonly<Record<Intl.LDMLPluralRule, string>> = {
  zero: '{n} ثانية',
  one: 'ثانية واحدة',
  two: 'ثانيتين',
  few: '{n} ثوانٍ',
  many: '{n} ثانية',
  other: '{n} ثانية',
};

type Writer = { pluralRules: Pick<Intl.PluralRules, 'select'>; formatNumber: (count: number) => string };

export const secondsPhrase = (count: number, { pluralRules, formatNumber }: Writer): string =>
  PHRASES[pluralRules.select(count)].replace('{n}', formatNumber(count));
