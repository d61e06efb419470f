import { currencyFractionDigits, roundAmount } from '@quorvelane/domain/currencies';
import {
  intlCurrencyCodeFor,
  type SypDisambiguation,
  sypSymbolSuffix,
  toCompactDisplayValue,
} from '@quorvelane/domain/currencyNames';
import type { ComponentType } from 'react';
import type { TextProps } from 'react-native';
import { useDefaultCurrency } from '#/library/locale/clinicCurrencies';
import { useLocale } from '#/library/locale/LocaleProvider';
import { mergeClasses } from '#/utils/mergeClasses';
import { SensitiveText, useSensitiveText } from '../sensitive/SensitiveText';
import { Text } from '../Text';

export type CurrencyTone = 'neutral' | 'positive' | 'negative' | 'credit' | 'warning';

/** In full for the digits, quieter for the symbol and the decimals. */
const tones = {
  neutral: { full: '', quiet: '' },
  positive: { full: 'text-green-700 dark:text-green-300', quiet: 'text-green-700/85 dark:text-green-300/85' },
  negative: { full: 'text-red-700 dark:text-red-300', quiet: 'text-red-700/85 dark:text-red-300/85' },
  credit: { full: 'text-blue-700 dark:text-blue-300', quiet: 'text-blue-700/85 dark:text-blue-300/85' },
  warning: { full: 'text-warning-700', quiet: 'text-warning-700/85' },
};

/** For amounts that warn or inform: all of it has one colour, also the symbol and the decimals. */
const actions = {
  error: 'text-error-600',
  warning: 'text-warning-700',
  success: 'text-success-700',
  info: 'text-info-800',
};

/** The symbol is one size smaller than the digits. */
const sizes = {
  '2xs': { digits: 'text-2xs', symbol: 'text-2xs' },
  xs: { digits: 'text-xs', symbol: 'text-2xs' },
  sm: { digits: 'text-sm', symbol: 'text-xs' },
  md: { digits: 'text-base', symbol: 'text-sm' },
  lg: { digits: 'text-lg', symbol: 'text-base' },
  xl: { digits: 'text-xl', symbol: 'text-lg' },
  '2xl': { digits: 'text-2xl', symbol: 'text-xl' },
};

// A symbol of Latin letters must not move to the other side of its digits.
const ISOLATE = '\u2068';
const END_ISOLATE = '\u2069';

type Look = 'symbol' | 'decimals' | 'digits';
const looks: Record<string, Look> = { currency: 'symbol', decimal: 'decimals', fraction: 'decimals' };

/** Joins neighbouring parts that look the same: `Intl` has one for every three digits, and lists have many amounts. */
const partsOf = (formatter: Pick<Intl.NumberFormat, 'formatToParts'>, value: number) => {
  const parts: { look: Look; text: string }[] = [];
  for (const { type, value: text } of formatter.formatToParts(value)) {
    const look = looks[type] ?? 'digits';
    const last = parts.at(-1);
    if (last?.look === look) last.text += text;
    else parts.push({ look, text });
  }
  return parts;
};

type Props = Omit<TextProps, 'children'> & {
  amount: number | null | undefined;
  currency?: string | null;
  size?: keyof typeof sizes;
  variant?: CurrencyTone;
  signDisplay?: Intl.NumberFormatOptions['signDisplay'];
  compact?: boolean;
  /** Marks the amount as personal data; false for a mere price. */
  sensitive?: boolean;
  /** Draws each part. */
  textComponent?: ComponentType<TextProps>;
  /** Holds the parts, in place of a `textComponent`: one without an element puts them into the text around it. */
  wrapper?: ComponentType<TextProps>;
  bold?: boolean;
  italic?: boolean;
  action?: keyof typeof actions;
  /** Takes the colour of the text around it. */
  inheritColor?: boolean;
  currencySymbolClassName?: string;
  /** For an amount beside another one with the same symbol. */
  isSymbolHidden?: boolean;
  shouldDisambiguateSyp?: SypDisambiguation;
  sypSuffixClassName?: string;
  /** Fewer decimals than the currency has. */
  maximumSignificantDigits?: number;
  /** Not shown: rows that carry the amount in other currencies can be passed on whole. */
  otherCurrencyAmounts?: unknown;
};

/** An amount of money, with its currency and decimals in a quieter colour. */
export function StyledCurrency({
  amount,
  currency: given,
  size = 'md',
  variant = 'neutral',
  signDisplay = 'auto',
  compact,
  sensitive = true,
  textComponent: Part = sensitive ? SensitiveText : Text,
  wrapper: Wrapper = Part,
  bold = false,
  italic = false,
  action,
  inheritColor = false,
  className,
  currencySymbolClassName,
  isSymbolHidden = false,
  shouldDisambiguateSyp,
  sypSuffixClassName,
  maximumSignificantDigits = Number.POSITIVE_INFINITY,
  otherCurrencyAmounts: _,
  ...props
}: Props) {
  const ownCurrency = useDefaultCurrency();
  const { currencyFormatterOf, currencyNotation, sypDisambiguation } = useLocale();
  const currency = given || ownCurrency;
  const isCompact = compact ?? currencyNotation === 'compact';
  const decimals = Math.min(maximumSignificantDigits, currencyFractionDigits(currency));
  const known = Number(amount) || 0;
  const value = isCompact ? toCompactDisplayValue(known) : roundAmount(known, decimals);
  const parts = partsOf(
    currencyFormatterOf(intlCurrencyCodeFor(currency, ownCurrency), signDisplay, isCompact ? 'compact' : 'standard'),
    value || 0,
  );
  const suffix = sypSymbolSuffix(currency, shouldDisambiguateSyp ?? sypDisambiguation);
  const marks = useSensitiveText();
  const tone = tones[variant];
  const quiet = inheritColor ? 'opacity-70' : 'text-typography-500';
  // Every `Text` sets its own colour, which would be unreadable on a dark background.
  const ink = action ? actions[action] : inheritColor && 'web:text-inherit';

  return (
    <Wrapper className={mergeClasses(sizes[size].digits, ink, className)} {...(sensitive && marks)} {...props}>
      {parts.map(({ look, text }, index) => {
        const key = `${look}${index}`;
        if (look === 'symbol') {
          if (isSymbolHidden) return null;
          return (
            <Part
              key={key}
              className={mergeClasses(
                sizes[size].symbol,
                !action && quiet,
                ink,
                className,
                !action && currencySymbolClassName,
                tone.quiet,
              )}
            >
              {ISOLATE + text + END_ISOLATE}
              {suffix && sypSuffixClassName ? <Text className={sypSuffixClassName}>{suffix}</Text> : suffix}
            </Part>
          );
        }
        return (
          <Part
            key={key}
            className={mergeClasses(
              bold ? 'font-num-bold' : 'font-num',
              italic && 'italic',
              sizes[size].digits,
              ink,
              tone.full,
              className,
              look === 'decimals' && !action && (tone.quiet || quiet),
            )}
          >
            {text}
          </Part>
        );
      })}
    </Wrapper>
  );
}
