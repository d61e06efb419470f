/*
 * Turns a clinic's locale settings into choices that show their own effect. The option lists
 * explain each choice in words, mostly with numbers or times formatted for the locale, while the
 * tile functions reuse their values and labels and put an `AmountSample` in place of the
 * description. The digits in effect are worked out separately, because a clinic may leave them to
 * its locale.
 */
import { COMPACT_SIGNIFICANT_DIGITS, toCompactDisplayValue } from '@quorvelane/domain/currencyNames';
import type { LocaleChoice } from '@quorvelane/domain/localeChoices';
import { createLocaleFormatters, type LocaleFormatters } from '#/library/locale/createLocaleFormatters';
import { AmountSample } from './AmountSample';
import { LOCALE_PREFERENCE_TEXTS } from './localePreferenceTexts';
import type { PreferenceOption } from './PreferenceHeading';
import type { PreviewTileOption } from './PreviewTileChoice';

type NumberingSystem = Exclude<LocaleChoice<'numbering_system'>, 'follow_locale'>;
type CurrencyDisplay = LocaleChoice<'currency_display_preference'>;

/**
 * Large enough for the two displays to differ: with Latin digits, 1,945,500 in full and 1.95
 * million in short.
 */
const SAMPLE_AMOUNT = 1_945_500;

/** Without "follow_locale": for that, `effectiveNumberingSystem` tells which of these is in effect. */
export const NUMBERING_SYSTEM_OPTIONS: readonly PreferenceOption<NumberingSystem>[] = [
  {
    value: 'arab',
    label: LOCALE_PREFERENCE_TEXTS.numbering_system.arab,
    description: '٠ ١ ٢ ٣ ٤ ٥ ٦ ٧ ٨ ٩ — الأرقام العربيّة الافتراضيّة.',
  },
  {
    value: 'latn',
    label: LOCALE_PREFERENCE_TEXTS.numbering_system.latn,
    description: '0 1 2 3 4 5 6 7 8 9 — استخدام الأرقام اللاتينيّة.',
  },
];

/** The digits that a clinic's numbers have, also if it has chosen none. */
export const effectiveNumberingSystem = (
  preference: LocaleChoice<'numbering_system'>,
  locale: string,
): NumberingSystem => {
  // An explicit choice wins, whatever the locale says.
  if (preference !== 'follow_locale') return preference;
  try {
    // Without an explicit choice, `Intl` tells the locale's own digits: "ar-SY" gives "arab" and
    // "en-US" gives "latn". Any third system also counts as "latn", so that the result is one of
    // the options.
    return new Intl.NumberFormat(locale).resolvedOptions().numberingSystem === 'arab' ? 'arab' : 'latn';
  } catch {
    // `Intl.NumberFormat` throws a RangeError for a malformed tag, such as "no such tag".
    return 'latn';
  }
};

export const currencyDisplayOptions = (locale: string): PreferenceOption<CurrencyDisplay>[] => {
  const { amountFormatter } = createLocaleFormatters({ locale });
  // One significant digit stands before the separator, which leaves the others for the fraction.
  const compact = new Intl.NumberFormat(locale, {
    notation: 'compact',
    maximumFractionDigits: COMPACT_SIGNIFICANT_DIGITS - 1,
  });
  return [
    {
      value: 'standard',
      label: LOCALE_PREFERENCE_TEXTS.currency_display_preference.standard,
      description: `عرض المبلغ كاملًا، مثل ${amountFormatter.format(SAMPLE_AMOUNT)}.`,
    },
    {
      value: 'compact',
      label: LOCALE_PREFERENCE_TEXTS.currency_display_preference.compact,
      description: `اختصار المبالغ الكبيرة، مثل ${compact.format(toCompactDisplayValue(SAMPLE_AMOUNT))}.`,
    },
  ];
};

/**
 * Takes the formatter from the caller, so the examples are written as that formatter writes times.
 */
export const hourCycleOptions = (
  hourMinuteFormatterOf: LocaleFormatters['hourMinuteFormatterOf'],
): PreferenceOption<LocaleChoice<'hour_cycle'>>[] => {
  // Made here: the time zone may have changed since this module was loaded.
  const times = [new Date(2026, 0, 1, 9, 30), new Date(2026, 0, 1, 14)];
  // One time is before noon and one after, as only the latter tells the clocks apart: 14:00
  // becomes 02:00 with a mark for the afternoon on the 12-hour clock.
  const example = (isHour12: boolean) =>
    `مثال: ${times.map((time) => hourMinuteFormatterOf(isHour12).format(time)).join('، ')}`;
  return [
    {
      value: 'follow_device',
      label: LOCALE_PREFERENCE_TEXTS.hour_cycle.follow_device,
      description: 'يتّبع إعداد نظام الساعة في الجهاز.',
    },
    {
      value: 'follow_locale',
      label: LOCALE_PREFERENCE_TEXTS.hour_cycle.follow_locale,
      description: 'يتّبع نظام الساعة الافتراضي للغة المستخدمة.',
    },
    { value: 'h12', label: LOCALE_PREFERENCE_TEXTS.hour_cycle.h12, description: example(true) },
    { value: 'h24', label: LOCALE_PREFERENCE_TEXTS.hour_cycle.h24, description: example(false) },
  ];
};

type Sample = { locale: string; currency: string };

/**
 * Both tiles show the same amount and differ only in their digits.
 */
export const numberingSystemTiles = (sample: Sample): PreviewTileOption<NumberingSystem>[] =>
  NUMBERING_SYSTEM_OPTIONS.map(({ value, label }) => ({
    value,
    label,
    preview: <AmountSample {...sample} numbering={value} notation="standard" />,
  }));

/**
 * Here the digits are the same in both tiles, and the notation differs.
 */
export const currencyDisplayTiles = (
  sample: Sample & { numbering: NumberingSystem },
): PreviewTileOption<CurrencyDisplay>[] =>
  currencyDisplayOptions(sample.locale).map(({ value, label }) => ({
    value,
    label,
    preview: <AmountSample {...sample} notation={value} />,
  }));
