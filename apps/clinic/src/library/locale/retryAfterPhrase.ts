/** How a locale counts and writes numbers. */
export type PluralFormatting = {
  pluralRules: Pick<Intl.PluralRules, 'select'>;
  formatNumber: (count: number) => string;
};

type Forms = Readonly<Record<Intl.LDMLPluralRule, string>>;

const SECONDS: Forms = {
  zero: '{n} ثانية',
  one: 'ثانية واحدة',
  two: 'ثانيتين',
  few: '{n} ثوانٍ',
  many: '{n} ثانية',
  other: '{n} ثانية',
};
const MINUTES: Forms = {
  zero: '{n} دقيقة',
  one: 'دقيقة واحدة',
  two: 'دقيقتين',
  few: '{n} دقائق',
  many: '{n} دقيقة',
  other: '{n} دقيقة',
};
const HOURS: Forms = {
  zero: '{n} ساعة',
  one: 'ساعة واحدة',
  two: 'ساعتين',
  few: '{n} ساعات',
  many: '{n} ساعة',
  other: '{n} ساعة',
};

const say = (count: number, forms: Forms, { pluralRules, formatNumber }: PluralFormatting) =>
  forms[pluralRules.select(count)].replace('{n}', formatNumber(count));

export const secondsPhrase = (count: number, formatting: PluralFormatting): string => say(count, SECONDS, formatting);

/** How long to wait before the next try, in the greatest unit that is full. */
export const retryAfterPhrase = (seconds: number, formatting: PluralFormatting): string => {
  const whole = Math.max(1, Math.ceil(seconds));
  if (whole < 60) return secondsPhrase(whole, formatting);
  return whole < 3600
    ? say(Math.ceil(whole / 60), MINUTES, formatting)
    : say(Math.ceil(whole / 3600), HOURS, formatting);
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
