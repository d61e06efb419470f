/*
 * Renders date, money, phone, colour and timezone pickers as controlled inputs whose values live
 * in the state of PickersSection. Some of that state is shared: three amount fields edit one
 * amount and currency, and three currency selects edit one report value and one conversion flag. A
 * change in one of them therefore appears in its siblings on the next render. The last sample
 * takes no part in this and only formats fixed amounts, phone numbers and a highlighted name.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { ColorPicker } from '#/components/ColorPicker';
import { DetailItem } from '#/components/DetailItem';
import type { PlainDateRange } from '#/components/dates/dateRange';
import { PlainDateRangePicker } from '#/components/dates/PlainDateRangePicker';
import { PlainDatePicker, PlainDateTimePicker, PlainTimePicker } from '#/components/dates/pickers';
import { TimezoneSelectView } from '#/components/dates/TimezoneSelectView';
import { Field } from '#/components/Field';
import { HighlightedSubstrings } from '#/components/HighlightedText';
import { AmountCurrencyInput } from '#/components/money/AmountCurrencyInput';
import { type ConversionMode, CurrencySelectV2 } from '#/components/money/CurrencySelect';
import { StyledCurrency } from '#/components/money/StyledCurrency';
import { PhoneNumber } from '#/components/phone/PhoneNumber';
import { PhoneOrEmailInput } from '#/components/phone/PhoneOrEmailInput';
import { phoneIconByType } from '#/components/phone/phoneIconByType';
import type { AmountValue } from '#/utils/evaluateExpression';
import { type PlainDate, type PlainDateTime, type PlainTime, Temporal } from '#/utils/plainDates';
import { Sample } from './Sample';

/**
 * `walletKey` holds one of these ids, and the wallet's currency is kept next to it. The first
 * entry matches the initial state below, 'safe' with USD, so the wallet field starts with a
 * consistent pair.
 */
const wallets = [
  { id: 'safe', name: 'الخزنة', currency: 'USD', archived: false },
  { id: 'euro', name: 'صندوق اليورو', currency: 'EUR', archived: false },
];
/**
 * The `unit` state holds one of these keys, not the label, and starts at the first.
 */
const units = [
  { key: 'tooth', label: 'للسنّ' },
  { key: 'session', label: 'للجلسة' },
];
/**
 * One currency select is drawn for each mode. Only 'forced' makes it a single choice, since
 * `multiple` is `mode !== 'forced'`: true for 'disallowed' and 'allowed', false for 'forced'.
 */
const modes: readonly ConversionMode[] = ['disallowed', 'allowed', 'forced'];

export function PickersSection() {
  // A plain date has no time or zone, so it stays the same calendar day wherever the device is.
  // Null stands for no date, which the clearable picker needs to be able to report.
  const [date, setDate] = useState<PlainDate | null>(Temporal.PlainDate.from('2026-12-22'));
  // A wall clock time without a date or zone, parsed from 24-hour text.
  const [time, setTime] = useState<PlainTime | null>(Temporal.PlainTime.from('15:30'));
  // This and the range start as null, so both the empty and the filled look of the date pickers
  // are on screen at first.
  const [dateTime, setDateTime] = useState<PlainDateTime | null>(null);
  const [range, setRange] = useState<PlainDateRange | null>(null);
  const [amount, setAmount] = useState<AmountValue>(1250.5);
  // A currency code shared by the three amount fields. The trigger of the third field also prints
  // it and puts it in its accessible label, so both follow a change made in any of the fields.
  const [currency, setCurrency] = useState('USD');
  // Set only by the wallet field, as the other two amount fields know nothing of wallets.
  const [walletKey, setWalletKey] = useState<string | null>('safe');
  const [unit, setUnit] = useState('tooth');
  // Holds one code or a list of codes, because the same state feeds both the multiple selects and
  // the single one. It starts as a plain string even though two of the three selects are multiple.
  const [report, setReport] = useState<string | readonly string[]>('USD');
  // One flag for all three selects, so switching conversion in one of them is passed to the others
  // as well.
  const [isConverted, setIsConverted] = useState(false);
  const [color, setColor] = useState('#14b8a6');
  // Written in national form without a country prefix, so the country is kept in separate state
  // beside it and handed to the same input.
  const [phone, setPhone] = useState('0944 123 456');
  const [country, setCountry] = useState('SY');
  const [zone, setZone] = useState('Asia/Damascus');
  // Spread into the three amount fields to tie them together: entering 2000 in the first makes the
  // other two show 2000, and choosing EUR in the third changes the currency of all three.
  const money = { amount, onAmountChange: setAmount, currency, onCurrencyChange: setCurrency };
  return (
    <View className="flex-row flex-wrap gap-6">
      <View className="min-w-72 flex-1">
        <Field label="تاريخ الدفعة">
          {() => <PlainDatePicker value={date} onChange={setDate} isClearable testID="date" />}
        </Field>
        <Field label="من">{() => <PlainTimePicker value={time} onChange={setTime} testID="time" />}</Field>
        <Field label="التذكير">
          {() => <PlainDateTimePicker value={dateTime} onChange={setDateTime} isClearable testID="date-time" />}
        </Field>
        <PlainDateRangePicker value={range} onChange={setRange} testID="range" />
      </View>
      <View className="min-w-72 flex-1">
        <Field label="المبلغ" helper="يقبل الحساب: 1500+250*2">
          {() => <AmountCurrencyInput {...money} testID="amount" />}
        </Field>
        <Field label="المبلغ والمحفظة">
          {() => (
            <AmountCurrencyInput
              {...money}
              walletMode={{
                wallets,
                walletKey,
                // Makes a key out of a currency code, so 'EUR' becomes 'default:EUR'. The prefix
                // keeps such keys apart from the wallet ids 'safe' and 'euro'.
                defaultWalletKey: (code) => `default:${code}`,
                // Wallet and currency arrive together and are stored together. React batches the
                // two updates into one render, so no field is drawn with the new wallet and the
                // old currency.
                onWalletChange: (key, code) => {
                  setWalletKey(key);
                  setCurrency(code);
                },
              }}
              testID="wallet-amount"
            />
          )}
        </Field>
        <Field label="السعر">
          {() => (
            <AmountCurrencyInput
              {...money}
              renderCurrencyTrigger={(trigger) => (
                <Button variant="link" className="px-1" aria-label={`اختر العملة: ${currency}`} {...trigger}>
                  <ButtonText>{currency}</ButtonText>
                </Button>
              )}
              unitPicker={{ value: unit, options: units, onChange: setUnit, label: 'وحدة التسعير' }}
            />
          )}
        </Field>
        <Sample title="عملة التقارير">
          {modes.map((mode) => (
            <CurrencySelectV2
              key={mode}
              size="sm"
              multiple={mode !== 'forced'}
              conversionMode={mode}
              value={report}
              convertOtherCurrencies={isConverted}
              onChange={(chosen, { convertOtherCurrencies }) => {
                // Stored exactly as reported, as a string or a list, because the next render
                // passes it back to selects of both kinds.
                setReport(chosen);
                // The flag comes with each choice, so it has to be stored here too; otherwise the
                // selects would keep getting the old value back.
                setIsConverted(convertOtherCurrencies);
              }}
            />
          ))}
        </Sample>
      </View>
      <View className="min-w-72 flex-1">
        <Field label="الهاتف">
          {() => (
            <PhoneOrEmailInput
              label="الهاتف"
              value={phone}
              onChangeText={setPhone}
              showCountryPicker
              country={country}
              onChangeCountry={setCountry}
              testID="phone"
            />
          )}
        </Field>
        <ColorPicker value={color} onChange={setColor} testID="color-picker" />
      </View>
      <Sample title="المنطقة الزمنية">
        <TimezoneSelectView value={zone} onChange={setZone} width={280} height={200} />
      </Sample>
      <Sample title="المبالغ">
        <StyledCurrency amount={1250.5} currency="USD" size="xl" bold />
        <StyledCurrency amount={-320} currency="USD" variant="negative" />
        <StyledCurrency amount={150} currency="EUR" variant="positive" signDisplay="always" />
        <StyledCurrency amount={25} currency="SYP_adjusted2026" variant="credit" />
        <StyledCurrency amount={185000} currency="SYP" variant="warning" />
        <StyledCurrency amount={1953000} currency="USD" compact />
        <PhoneNumber value="+963944123456" className="text-sm" />
        <DetailItem icon={phoneIconByType('+963112363000')} label="الهاتف">
          <PhoneNumber value="+963112363000" />
        </DetailItem>
        <HighlightedSubstrings string="عبد الرحمن الخطيب" substring="رحمن" />
      </Sample>
    </View>
  );
}
