/*
 * Renders the amount input in its currency, wallet and unit forms and checks what its buttons
 * expose. Elements are found by role and accessible name, so the Arabic labels are part of what is
 * tested. PhoneOrEmailInput is rendered alongside because its country button carries the same kind
 * of data attribute.
 */
import { cleanup, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import type { ComponentProps } from 'react';
import { Pressable } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, expect, it } from 'vitest';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { windowMetrics } from '#test/windowMetrics';
import { PhoneOrEmailInput } from '../phone/PhoneOrEmailInput';
import { AmountCurrencyInput } from './AmountCurrencyInput';

afterEach(cleanup);

/**
 * The required props that the tests don't look at. Each test spreads them and adds its own
 * currency.
 */
const money = { amount: 5, onAmountChange: () => {}, onCurrencyChange: () => {} };
/**
 * A single wallet in dollars, already chosen. With only one choice its button may be disabled,
 * which the tests on attributes and names don't mind.
 */
const safe = {
  wallets: [{ id: 'safe', name: 'الخزنة', currency: 'USD', archived: false }],
  walletKey: 'safe',
  defaultWalletKey: (code: string) => `default:${code}`,
  onWalletChange: () => {},
};

it('sets the chosen currency, wallet, unit and country as data attributes, which are empty without a choice', () => {
  const unitPicker = {
    value: 'tooth',
    options: [{ key: 'tooth', label: 'للسنّ' }],
    onChange: () => {},
    label: 'الوحدة',
  };
  render(
    <SafeAreaProvider initialMetrics={windowMetrics}>
      <LocaleProvider locale="ar-SY">
        <AmountCurrencyInput {...money} currency="" unitPicker={unitPicker} />
        <AmountCurrencyInput {...money} currency="USD" walletMode={safe} />
        <PhoneOrEmailInput value="" onChangeText={() => {}} showCountryPicker country="SY" onChangeCountry={() => {}} />
        <PhoneOrEmailInput value="" onChangeText={() => {}} showCountryPicker onChangeCountry={() => {}} />
      </LocaleProvider>
    </SafeAreaProvider>,
  );
  // The test ID is dropped so that only the attributes for the choices remain. Buttons left with
  // none, such as those that don't open a picker, are filtered out below.
  const marks = screen.getAllByRole('button').map(({ dataset: { testid: _, ...data } }) => ({ ...data }));
  // The order is that of the page: the first input gives currency and unit, the second its wallet,
  // then come the two countries. An empty choice must still appear as an empty string, not as a
  // missing attribute.
  expect(marks.filter((mark) => Object.keys(mark).length > 0)).toEqual([
    { currency: '' },
    { unit: 'tooth' },
    { currency: 'USD', walletKey: 'safe' },
    { country: 'SY' },
    { country: '' },
  ]);
});

it('opens the list of currencies from the trigger that the caller renders', async () => {
  const user = userEvent.setup();
  render(
    <SafeAreaProvider initialMetrics={windowMetrics}>
      <LocaleProvider locale="ar-SY">
        <AmountCurrencyInput
          {...money}
          currency="USD"
          renderCurrencyTrigger={({ ref, onPress }) => (
            <Pressable ref={ref} onPress={onPress} role="button" aria-label="بالدولار" />
          )}
        />
      </LocaleProvider>
    </SafeAreaProvider>,
  );
  // The list must open from the caller's own button, which gets only the ref and onPress from the
  // picker.
  await user.click(screen.getByRole('button', { name: 'بالدولار' }));
  await screen.findByRole('listbox', { name: 'اختر العملة' });
});

it('keeps the focus on the choice beside the amount while the wallets are still arriving', () => {
  const show = (walletMode?: ComponentProps<typeof AmountCurrencyInput>['walletMode']) => (
    <SafeAreaProvider initialMetrics={windowMetrics}>
      <LocaleProvider locale="ar-SY">
        <AmountCurrencyInput {...money} currency="USD" walletMode={walletMode} />
      </LocaleProvider>
    </SafeAreaProvider>
  );
  // The first render has no wallets, so the button offers currencies.
  const { rerender } = render(show());
  screen.getByRole('button', { name: /اختر العملة/ }).focus();
  rerender(show(safe));
  // The focused button must be the same element under a new name. Had React replaced it, the focus
  // would have fallen back to the body.
  expect(document.activeElement).toBe(screen.getByRole('button', { name: /اختر المحفظة/ }));
});
