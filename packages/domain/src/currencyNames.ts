import {
  isLegacySyrianPound,
  isRedenominatedSyrianPound,
  isSyrianPound,
  LEGACY_SYP,
  roundToCents,
} from './currencies.ts';
import { isCurrency } from './enabledCurrencies.ts';
import type { Enum } from './enums.ts';

type Currency = Enum<'Currency'>;
export type CurrencyNames = Readonly<Partial<Record<string, string>>>;

/** Which of the two Syrian pounds says which one it is: both, or the old one alone. */
export type SypDisambiguation = 'all' | 'old';

/** As people say them: the locale data calls the Lebanese pound by a name that nobody there uses. */
const NAMES: Readonly<Record<Currency, string>> = {
  USD: 'دولار أمريكي',
  EUR: 'يورو',
  SYP: 'ليرة سورية',
  GBP: 'جنيه إسترليني',
  AED: 'درهم إماراتي',
  SYP_adjusted2026: 'ليرة سورية',
  SAR: 'ريال سعودي',
  EGP: 'جنيه مصري',
  JOD: 'دينار أردني',
  LBP: 'ليرة لبنانية',
  IQD: 'دينار عراقي',
  ILS: 'شيكل',
  KWD: 'دينار كويتي',
  QAR: 'ريال قطري',
  BHD: 'دينار بحريني',
  OMR: 'ريال عُماني',
  YER: 'ريال يمني',
  LYD: 'دينار ليبي',
  TND: 'دينار تونسي',
  DZD: 'دينار جزائري',
  MAD: 'درهم مغربي',
  MRU: 'أوقية موريتانية',
  SDG: 'جنيه سوداني',
  SOS: 'شلن صومالي',
  DJF: 'فرنك جيبوتي',
  KMF: 'فرنك قمري',
};

/** Short names, only for currencies whose short name can mean no other of this list. */
const NARROW_NAMES: CurrencyNames = {
  USD: 'دولار',
  GBP: 'إسترليني',
  SYP: 'ل.س',
  SYP_adjusted2026: 'ل.س',
};

/** What tells the two Syrian pounds apart; it follows a name or a symbol. */
export const sypSymbolSuffix = (currency: string, mode: SypDisambiguation): string => {
  if (isLegacySyrianPound(currency)) return ' قديمة';
  return isRedenominatedSyrianPound(currency) && mode === 'all' ? ' جديدة' : '';
};

const marked = (names: CurrencyNames, mode: SypDisambiguation): CurrencyNames =>
  Object.fromEntries(Object.entries(names).map(([code, name]) => [code, name + sypSymbolSuffix(code, mode)]));

const names = { all: marked(NAMES, 'all'), old: marked(NAMES, 'old') };
const narrowNames = { all: marked(NARROW_NAMES, 'all'), old: marked(NARROW_NAMES, 'old') };

export const currencyNamesFor = (mode: SypDisambiguation): CurrencyNames => names[mode];
export const currencyNarrowNamesFor = (mode: SypDisambiguation): CurrencyNames => narrowNames[mode];

/** Names are Arabic, whatever locale the clinic writes its numbers in. */
export const currencyLongName = (currency: string, _locale: string, mode: SypDisambiguation = 'old'): string =>
  names[mode][currency] ?? currency;

/** The code by which number formatters know the currency; they know nothing of the new Syrian pound. */
export const intlCurrencyCodeFor = (currency: string, fallback: string): string => {
  const known = [currency, fallback].find(isCurrency) ?? 'USD';
  return isSyrianPound(known) ? LEGACY_SYP : known;
};

export const currencySymbol = (currency: string, locale: string, mode: SypDisambiguation): string => {
  const formatter = new Intl.NumberFormat(locale, {
    style: 'currency',
    currency: intlCurrencyCodeFor(currency, currency),
  });
  const symbol = formatter.formatToParts(0).find(({ type }) => type === 'currency')?.value ?? currency;
  return symbol + sypSymbolSuffix(currency, mode);
};

export const COMPACT_SIGNIFICANT_DIGITS = 3;
export const COMPACT_FROM = 1000;

/** A big amount in three digits, as "1.95 million" has them; below a thousand nothing is left out. */
export const toCompactDisplayValue = (amount: number): number =>
  Math.abs(amount) < COMPACT_FROM ? roundToCents(amount) : Number(amount.toPrecision(COMPACT_SIGNIFICANT_DIGITS));
