import { cleanup, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { Pressable } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, expect, it } from 'vitest';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { windowMetrics } from '#test/windowMetrics';
import { PhoneOrEmailInput } from '../phone/PhoneOrEmailInput';
import { AmountCurrencyInput } from './AmountCurrencyInput';

afterEach(cleanup);

it('sets the chosen currency, wallet, unit and country as data attributes, which are empty without a choice', () => {
  const money = { amount: 5, onAmountChange: () => {}, onCurrencyChange: () => {} };
  const walletMode = {
    wallets: [{ id: 'safe', name: 'الخزنة', currency: 'USD', archived: false }],
    walletKey: 'safe',
    defaultWalletKey: (code: string) => `default:${code}`,
    onWalletChange: () => {},
  };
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
        <AmountCurrencyInput {...money} currency="USD" walletMode={walletMode} />
        <PhoneOrEmailInput value="" onChangeText={() => {}} showCountryPicker country="SY" onChangeCountry={() => {}} />
        <PhoneOrEmailInput value="" onChangeText={() => {}} showCountryPicker onChangeCountry={() => {}} />
      </LocaleProvider>
    </SafeAreaProvider>,
  );
  const marks = screen.getAllByRole('button').map(({ dataset: { testid: _, ...data } }) => ({ ...data }));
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
          {...{ amount: 5, currency: 'USD', onAmountChange: () => {}, onCurrencyChange: () => {} }}
          renderCurrencyTrigger={({ ref, onPress }) => (
            <Pressable ref={ref} onPress={onPress} role="button" aria-label="بالدولار" />
          )}
        />
      </LocaleProvider>
    </SafeAreaProvider>,
  );
  await user.click(screen.getByRole('button', { name: 'بالدولار' }));
  await screen.findByRole('listbox', { name: 'اختر العملة' });
});
