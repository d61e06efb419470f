/*
 * Builds the sentence that explains a conversion between two currencies. The rate's state is
 * turned into an action, which sets the colour or, if there is none, hides the message. With a
 * rate, the text is split around a `RateEquation`; without one, a separate text says what the user
 * can still do. The variant chooses the wording.
 */
import { currencySymbol } from '@quorvelane/domain/currencyNames';
import type { ComponentType } from 'react';
import type { TextProps } from 'react-native';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useShortDate } from '#/library/locale/useShortDate';
import { type CrossCurrencyAction, crossCurrencyAction } from './crossCurrencyAction';
import type { CurrencyRateState } from './currencyRateState';
import { RateEquation } from './RateEquation';

/** What is being converted. */
export type CrossCurrencyVariant = 'treatmentPayment' | 'walletTransfer';

/**
 * The currencies may be null while they aren't chosen yet; nothing is rendered until both are set
 * and differ.
 */
export type CrossCurrencyProps = {
  state: CurrencyRateState;
  fromCurrency: string | null | undefined;
  toCurrency: string | null | undefined;
  variant?: CrossCurrencyVariant;
};

const ofTreatment = (text: string) => `أُنشئَت هذه المعالجة بعملة مختلفة، ${text}`;

/** Each text has two parts: before and after the rate. */
const texts: Readonly<Record<CrossCurrencyVariant, Record<'ok' | 'stale', (date: string) => [string, string]>>> = {
  treatmentPayment: {
    // The part after the rate is empty, so the sentence ends with the equation.
    ok: () => [ofTreatment('سيتمّ تسجيل هذه الدفّعة وفق سعر التحويل: '), ''],
    stale: (date) => [
      ofTreatment('ولكن سعر الصّرف المتوفّر للتحويل في الفترة الموافقة لتاريخ الدفع قد يكون قديمًا: '),
      `(آخر تحديث: ${date}). ننصح بالاتصال بالإنترنت لجلب سعر صرف أحدث، إلّا أنّه لا يزال بإمكانك حفظ الدفعة بالسّعر المتوفّر حاليًا.`,
    ],
  },
  walletTransfer: {
    // The second part starts with the full stop that closes the sentence after the rate. It is
    // dropped if the currency symbol already ends with one.
    ok: () => [
      'المحفظتان بعملتين مختلفتين، فيُحسب المبلغ المقابل تلقائيًا وفق سعر الصرف في تاريخ التحويل: ',
      '. يمكنك تعديله ليطابق ما وصل فعلًا.',
    ],
    stale: (date) => [
      'المحفظتان بعملتين مختلفتين، ويُحسب المبلغ المقابل تلقائيًا وفق آخر سعر صرف متوفّر لتاريخ التحويل، وقد يكون قديمًا: ',
      ` (آخر تحديث: ${date}). تأكّد من المبلغ قبل الحفظ، أو اتصل بالإنترنت لجلب سعر صرف أحدث.`,
    ],
  },
};

/**
 * Used when there is no rate to show. The two texts differ in their consequence: a treatment
 * payment can't be saved, while a transfer can, with both amounts typed in by hand.
 */
const missingTexts: Readonly<Record<CrossCurrencyVariant, string>> = {
  treatmentPayment: ofTreatment(
    'إلّا أنّنا لم نجد سعر صرف لتحويل القيمة للعملة الأساسيّة ضمن فترة زمنيّة مناسبة لتاريخ الدفعة، ولذا لا يمكن حفظ المبلغ. يُرجى تجربة عملة أخرى أو العودة للعملة المطابقة لعملة المعالجة، أو تغيير تاريخ الدفع.',
  ),
  walletTransfer:
    'المحفظتان بعملتين مختلفتين، ولم نجد سعر صرف بينهما ضمن فترة مناسبة لتاريخ التحويل، لذا لن يُحسب المبلغ المقابل تلقائيًا. أدخِل المبلغين يدويًا، ويمكنك حفظ التحويل كالمعتاد.',
};

/** The symbol of the Syrian pound ends with a full stop, after which an invisible direction mark may follow. */
const ENDS_WITH_DOT = /\.\p{Cf}*$/u;

/**
 * The equation gets the same colour class as the text around it, so a new action needs an entry
 * here.
 */
const colors: Readonly<Record<CrossCurrencyAction, string>> = {
  info: 'text-info-800',
  warning: 'text-warning-800',
  error: 'text-error-800',
};

/** A message with the rate of a conversion, and with advice if the rate is old or missing. */
export function CrossCurrencyMessageContent({
  state,
  fromCurrency,
  toCurrency,
  variant = 'treatmentPayment',
  textComponent: Part = Text,
}: CrossCurrencyProps & { textComponent?: ComponentType<TextProps> }) {
  const { locale, sypDisambiguation } = useLocale();
  const shortDate = useShortDate();
  const action = crossCurrencyAction(state);
  if (!action || !fromCurrency || !toCurrency || fromCurrency === toCurrency) return null;
  const className = `text-xs ${colors[action]}`;
  // This check also narrows the type: below it, `state.rate` exists and the status is a key of
  // `texts`.
  if (!('rate' in state)) return <Part className={className}>{missingTexts[variant]}</Part>;
  const [before, after] = texts[variant][state.status](shortDate(state.rate.timestamp));
  // The equation ends with `toCurrency`, so its symbol is what stands right before `after`. If
  // that symbol ends with a dot, '. يمكنك' becomes ' يمكنك', which avoids two dots in a row. Texts
  // that don't start with a dot stay as they are.
  const hasFullStop = ENDS_WITH_DOT.test(currencySymbol(toCurrency, locale, sypDisambiguation));
  return (
    <Part className={className}>
      {before}
      <RateEquation
        rate={state.rate}
        {...{ fromCurrency, toCurrency }}
        textComponent={Part}
        className={colors[action]}
      />
      {hasFullStop ? after.replace(/^\./, '') : after}
    </Part>
  );
}
