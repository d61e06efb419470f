/*
 * Types, pastes, tabs and clicks in rendered number fields and compares the text that they show
 * afterwards. Small components at the top of the tests keep the numbers in state, as a form would,
 * so each change goes out through `onChange` and comes back as `value`. Some also have a button
 * that sets an amount or a currency from outside. A field keeps the text as it was typed while it
 * has the focus and rewrites it on leaving, so many tests press Tab before they compare.
 */
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { afterEach, expect, it } from 'vitest';
import { LocaleProvider } from '../library/locale/LocaleProvider';
import type { AmountValue } from '../utils/evaluateExpression';
import { pause } from '../utils/pause';
import { MathNumberInput } from './money/MathNumberInput';
import { NumberInput } from './NumberInput';

// Takes the last case's fields out of the page; with two of the same name there, `getByRole` would
// throw.
afterEach(cleanup);

function Fields() {
  const [count, setCount] = useState<number | null>(null);
  const [amount, setAmount] = useState<AmountValue>(null);
  return (
    <LocaleProvider locale="ar-SY-u-nu-latn">
      <NumberInput label="العدد" value={count} onChange={setCount} />
      <MathNumberInput aria-label="المبلغ" value={amount} onChange={setAmount} />
    </LocaleProvider>
  );
}

// A single comma before one digit is a decimal mark, repeated commas only group the digits, and in
// 1.250,5 the last mark is the decimal one.
it.each([
  ['12,5', '12.5'],
  ['١٢٫٥', '12.5'],
  ['1,250,500', '1250500'],
  ['1.250,5', '1250.5'],
])('reads %s as %s in every number field, whether typed or pasted', async (written, number) => {
  const user = userEvent.setup();
  render(<Fields />);
  for (const name of ['العدد', 'المبلغ']) {
    const field = screen.getByRole<HTMLInputElement>('textbox', { name });
    await user.type(field, written);
    expect(field.value).toBe(written);
    await user.tab();
    expect(field.value).toBe(number);
    // Typing passes through each beginning of the number, such as "12,", while a paste brings the
    // whole text in one change; both must end in the same number.
    await user.clear(field);
    await user.paste(written);
    await user.tab();
    expect(field.value).toBe(number);
    expect(field.inputMode).toBe('decimal');
  }
});

function Payment() {
  const [amount, setAmount] = useState<AmountValue>(null);
  const [count, setCount] = useState<number | null>(null);
  // Sets both numbers from outside, past the fields' own handlers.
  const fillIn = () => {
    setAmount(1500);
    setCount(1500);
  };
  return (
    <LocaleProvider locale="ar-SY-u-nu-latn">
      <MathNumberInput aria-label="المبلغ" value={amount} onChange={setAmount} />
      <NumberInput label="العدد" value={count} onChange={setCount} />
      <button type="button" aria-label="كامل المبلغ" onClick={fillIn} />
    </LocaleProvider>
  );
}

// After the click the whole amount is selected. A digit replaces it, while an operator goes on
// from it: 1500+250 is 1750 and 1500÷2 is 750. A sum without its second number stays as it was
// written.
it.each([
  ['2000', 2000],
  ['+250', 1750],
  ['÷2', 750],
  ['-', '1500-'],
])('takes %s after a click into an amount of 1500 for %s', async (typed, result) => {
  const user = userEvent.setup();
  render(<Payment />);
  await user.click(screen.getByRole('button', { name: 'كامل المبلغ' }));
  const field = screen.getByRole<HTMLInputElement>('textbox', { name: 'المبلغ' });
  await user.click(field);
  // The selection may come a moment after the click, and keys pressed before it would meet another
  // state. From 0 to 4 covers the four digits of 1500.
  await waitFor(() => expect([field.selectionStart, field.selectionEnd]).toEqual([0, 4]));
  await user.keyboard(typed);
  await user.tab();
  expect(field.value).toBe(String(result));
});

function Price() {
  const [amount, setAmount] = useState<AmountValue>(null);
  const [currency, setCurrency] = useState('SYP');
  return (
    <LocaleProvider locale="ar-SY-u-nu-latn">
      <MathNumberInput aria-label="السعر" currency={currency} value={amount} onChange={setAmount} />
      <button type="button" aria-label="دينار" onClick={() => setCurrency('JOD')} />
    </LocaleProvider>
  );
}

// In SYP the point in 7.500 groups thousands, which gives 7500. In JOD, which has three decimals,
// the same text is seven and a half, and the field must follow the new currency without being
// typed in again.
it('reads an amount by its currency, also by one that is chosen later', async () => {
  const user = userEvent.setup();
  render(<Price />);
  const field = screen.getByRole<HTMLInputElement>('textbox', { name: 'السعر' });
  await user.type(field, '7.500{Tab}');
  expect(field.value).toBe('7500');
  await user.click(screen.getByRole('button', { name: 'دينار' }));
  expect(field.value).toBe('7.5');
});

// 100/32 is 3.125, which is shown as 3.13. With three digits after the point, the text would read
// as 3125 once somebody adds to it; so 5 more gives 8.13.
it('shows an amount in whole cents, so that a third is no thousands to whoever reckons on with it', async () => {
  const user = userEvent.setup();
  render(<Price />);
  const field = screen.getByRole<HTMLInputElement>('textbox', { name: 'السعر' });
  await user.type(field, '100/32{Tab}');
  expect(field.value).toBe('3.13');
  await user.click(field);
  await user.keyboard('+5{Tab}');
  expect(field.value).toBe('8.13');
});

it('keeps the first digits that are typed into a field while the page is busy', async () => {
  // No timer runs between the keys of one call.
  const user = userEvent.setup({ delay: null });
  render(<Fields />);
  for (const name of ['العدد', 'المبلغ']) {
    const field = screen.getByRole<HTMLInputElement>('textbox', { name });
    await user.type(field, '2000{Tab}');
    // Going back to the field selects the 2000 in it, and 52 follows at once. A selection that
    // came only after these keys would let the next 50 replace them, and the field would end at 50
    // instead of 5250.
    await user.keyboard('{Shift>}{Tab}{/Shift}52');
    await user.keyboard('50{Tab}');
    expect(field.value).toBe('5250');
  }
});

it('adds what is typed to an amount that was pasted by the mouse', async () => {
  const user = userEvent.setup();
  render(<Payment />);
  const field = screen.getByRole<HTMLInputElement>('textbox', { name: 'المبلغ' });
  await user.tab();
  // Lets timers that the focus has started run out before the paste, so that the field is at rest.
  await pause(0);
  await user.paste('525');
  await user.keyboard('0');
  expect(field.value).toBe('5250');
});

// The field is empty when it gets the focus, so there is nothing to select yet. The 1500 that
// comes later must still give way to the typed number, not become the beginning of 15002000.
it('takes what is typed in place of an amount that was filled in since the field got the focus', async () => {
  const user = userEvent.setup();
  render(<Payment />);
  const field = screen.getByRole<HTMLInputElement>('textbox', { name: 'المبلغ' });
  await user.tab();
  // Unlike a click of the mouse, this event doesn't move the focus.
  fireEvent.click(screen.getByRole('button', { name: 'كامل المبلغ' }));
  await user.keyboard('2000');
  expect(field.value).toBe('2000');
});

it.each([
  ['المبلغ', '100+20'],
  ['العدد', '120'],
])('shows in the field %s what a button sets, though it keeps the focus as on phones', async (name, typed) => {
  const user = userEvent.setup();
  render(<Payment />);
  const field = screen.getByRole<HTMLInputElement>('textbox', { name });
  await user.type(field, typed);
  expect(field.value).toBe(typed);
  // Unlike a click of the mouse, this event doesn't move the focus.
  fireEvent.click(screen.getByRole('button', { name: 'كامل المبلغ' }));
  // Shows that the new text isn't owed to leaving the field: the focus is still there, and even so
  // the unfinished text has given way to 1500.
  expect(document.activeElement).toBe(field);
  expect(field.value).toBe('1500');
});
