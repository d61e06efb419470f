/*
 * Renders small components around the conversion hooks and checks the text that a user would see.
 * The first tests store one rate, switch the display currency through the menu or walletsOptions,
 * and read the new sum. The last one combines a clinic's currencies with a remembered code and
 * checks which are offered, shown, kept and ranked. The chosen currency lives in walletsOptions at
 * module level, so the later tests set it before they render.
 */
import type { Enum } from '@quorvelane/domain/enums';
import { act, screen } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { EnabledCurrenciesProvider } from '#/library/locale/clinicCurrencies';
import { openTestClinic } from '#test/openTestClinic';
import { ConvertedCaption } from './ConvertedCaption';
import { DisplayCurrencyMenu } from './DisplayCurrencyMenu';
import { useConversionDisplayCurrency, walletsOptions } from './useConversionDisplayCurrency';
import { useConvertCurrencyTotals } from './useConvertCurrencyTotals';
import { useCurrencyCardRank, useEnsureOfferedViewCurrency, useViewCurrencies } from './viewCurrencies';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
afterEach(() => clinic.close());

const TOTALS = [
  { currency: 'USD', total: 100 },
  { currency: 'EUR', total: 50 },
];

/** As a card shows them: the total, in which currency, and the menu that changes it. */
function Total({ isEnabled = true }) {
  const [currency, choose] = useConversionDisplayCurrency();
  const { total, pendingConversions, ...counts } = useConvertCurrencyTotals({
    organizationId: 'clinic',
    totals: TOTALS,
    target: currency,
    enabled: isEnabled,
  });
  return (
    <>
      <span data-testid="total">{pendingConversions ? `${pendingConversions} pending` : `${total} ${currency}`}</span>
      <DisplayCurrencyMenu selectedCurrency={currency} onChange={choose} testID="menu" />
      <ConvertedCaption {...counts} />
    </>
  );
}
const total = () => screen.getByTestId('total').textContent;

it('converts into the currency that was chosen last, and says when a rate is missing', async () => {
  // One row serves both directions: 50 EUR * 1.25 = 62.5, plus 100 USD is 162.5 USD; 100 USD /
  // 1.25 = 80, plus 50 EUR is 130 EUR.
  const rate = { one_of_currency: 'EUR', equals_x_of_currency: 'USD', buy_rate: 1.25, sell_rate: 1.25 };
  const timestamp = new Date().toISOString();
  await clinic.db
    .insertInto('currency_rates')
    .values({ id: 'r', ...rate, timestamp } as never)
    .execute();
  const user = await clinic.show(<Total />);
  await screen.findByText('162.5 USD');
  expect(screen.queryByTestId('all-wallets-warning')).toBeNull();

  await user.click(screen.getByRole('button', { name: 'تغيير عملة العرض' }));
  await user.click(await screen.findByRole('menuitemcheckbox', { name: 'يورو' }));
  await screen.findByText('130 EUR');

  // No rate links GBP to either total, so both are left out, the sum is 0 and the warning appears.
  act(() => walletsOptions.selectedCurrency.set('GBP'));
  await screen.findByText('0 GBP');
  await user.hover(screen.getByTestId('all-wallets-warning'));
  await screen.findByText(/^تعذّر تحويل بعض المحافظ/);
});

it('converts nothing while it is disabled', async () => {
  act(() => walletsOptions.selectedCurrency.set('USD'));
  await clinic.show(<Total isEnabled={false} />);
  // Only the EUR total needs a rate, since USD is already the target.
  expect(total()).toBe('1 pending');
});

type Codes = Enum<'Currency'>[];
function Currencies({ remembered }: { remembered: string }) {
  const [own, setOwn] = useState(remembered);
  useEnsureOfferedViewCurrency(own, setOwn);
  const rankOf = useCurrencyCardRank();
  const [display] = useConversionDisplayCurrency();
  return <p>{JSON.stringify([useViewCurrencies(), display, own, ['USD', 'EUR'].map(rankOf)])}</p>;
}

const LAST = Number.MAX_SAFE_INTEGER;
// In the first case SYP stays in the screen's own state, because its normalized form is offered,
// but SYP_adjusted2026 is displayed. In the second, USD is not offered, so both become EUR. The
// last pair holds the ranks of USD and EUR.
it.each<[Codes, string, unknown[]]>([
  [['SYP_adjusted2026', 'USD', 'SYP'], 'SYP', [['SYP_adjusted2026', 'USD'], 'SYP_adjusted2026', 'SYP', [1, LAST]]],
  [['EUR', 'SYP'], 'USD', [['EUR'], 'EUR', 'EUR', [LAST, 0]]],
  [['SYP'], 'SYP', [['SYP'], 'SYP', 'SYP', [LAST, LAST]]],
])('offers a clinic with %j only its own currencies, when %s was remembered', async (enabled, remembered, expected) => {
  act(() => walletsOptions.selectedCurrency.set(remembered));
  await clinic.show(
    <EnabledCurrenciesProvider value={enabled}>
      <Currencies remembered={remembered} />
    </EnabledCurrenciesProvider>,
  );
  // An effect replaces the screen's own currency after the first render, so the final text has to
  // be awaited.
  await screen.findByText(JSON.stringify(expected));
});
