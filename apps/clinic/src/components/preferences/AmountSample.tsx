/*
 * Renders a fixed amount inside a `LocaleProvider` of its own, so that the preferences passed in
 * apply to this sample alone and not to the screen around it.
 */
import type { CurrencyNotation } from '#/library/locale/createLocaleFormatters';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { StyledCurrency } from '../money/StyledCurrency';

const SAMPLE_AMOUNT = 1_250_000;

type Props = { locale: string; numbering: string; notation: CurrencyNotation; currency: string };

/** An amount as the clinic would read it with these preferences. */
export const AmountSample = ({ locale, numbering, notation, currency }: Props) => {
  // Drops extensions that the locale already has, so that the numbering isn't set twice:
  // "ar-u-nu-latn" becomes "ar", and with "arab" then "ar-u-nu-arab". Any other numbering leaves
  // the bare language, with its default digits.
  const [language = locale] = locale.split('-u-');
  const hasDigits = numbering === 'arab' || numbering === 'latn';
  return (
    <LocaleProvider
      locale={hasDigits ? `${language}-u-nu-${numbering}` : language}
      currencyNotation={notation}
      sypDisambiguation="old"
    >
      <StyledCurrency
        amount={SAMPLE_AMOUNT}
        currency={currency}
        compact={notation === 'compact'}
        sensitive={false}
        bold
        className="text-center"
      />
    </LocaleProvider>
  );
};
