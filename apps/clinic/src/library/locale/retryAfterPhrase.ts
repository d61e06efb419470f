/** How a locale counts and writes numbers. */
export type PluralFormatting = {
  pluralRules: Pick<Intl.PluralRules, 'select'>;
  formatNumber: (count: number) => string;
};

/** How a counted thing is said; `{n}` stands for the number. */
export type CountForms = Readonly<Record<Intl.LDMLPluralRule, string>>;

const SECONDS: CountForms = {
  zero: '{n} ثانية',
  one: 'ثانية واحدة',
  two: 'ثانيتين',
  few: '{n} ثوانٍ',
  many: '{n} ثانية',
  other: '{n} ثانية',
};
const MINUTES: CountForms = {
  zero: '{n} دقيقة',
  one: 'دقيقة واحدة',
  two: 'دقيقتين',
  few: '{n} دقائق',
  many: '{n} دقيقة',
  other: '{n} دقيقة',
};
const HOURS: CountForms = {
  zero: '{n} ساعة',
  one: 'ساعة واحدة',
  two: 'ساعتين',
  few: '{n} ساعات',
  many: '{n} ساعة',
  other: '{n} ساعة',
};

export const countPhrase = (count: number, forms: CountForms, { pluralRules, formatNumber }: PluralFormatting) =>
  forms[pluralRules.select(count)].replace('{n}', formatNumber(count));

export const secondsPhrase = (count: number, formatting: PluralFormatting): string =>
  countPhrase(count, SECONDS, formatting);

/** How long to wait before the next try, in the greatest unit that is full. */
export const retryAfterPhrase = (seconds: number, formatting: PluralFormatting): string => {
  const whole = Math.max(1, Math.ceil(seconds));
  if (whole < 60) return secondsPhrase(whole, formatting);
  return whole < 3600
    ? countPhrase(Math.ceil(whole / 60), MINUTES, formatting)
    : countPhrase(Math.ceil(whole / 3600), HOURS, formatting);
};

type RateLimitCopy = { rateLimitedWait: string; rateLimitedAfter: (wait: string) => string };

/** Says that there were too many tries, and until when to wait where that is known. */
export const rateLimitedMessage = (
  seconds: number | null | undefined,
  formatting: PluralFormatting,
  { rateLimitedWait, rateLimitedAfter }: RateLimitCopy,
): string =>
  typeof seconds === 'number' && Number.isFinite(seconds)
    ? rateLimitedAfter(retryAfterPhrase(seconds, formatting))
    : rateLimitedWait;
