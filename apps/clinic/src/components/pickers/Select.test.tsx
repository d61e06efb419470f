/*
 * Drives `Select` and `MultiSelect` through the keyboard and mouse as a user would, and reads the
 * outcome from roles and accessible names. Small host components hold the selection in state,
 * because the pickers are controlled and would otherwise never show a change. A second field
 * beside the picker shows where the focus and later keystrokes go. Whether the interface counts as
 * mouse-driven is a shared observable that outlives a test, so tests that depend on it set it
 * before they render.
 */
import { cleanup, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, expect, it } from 'vitest';
import { isMouseDrivenUi$ } from '#/library/theme/scaling';
import { windowMetrics } from '#test/windowMetrics';
import { RowNameContext } from '../rowName';
import type { ComboboxItem } from './comboboxItem';
import { MultiSelect, Select } from './Select';

// The queries search the whole document, so a picker left from an earlier test would make
// `getByRole('combobox')` find two and throw.
afterEach(cleanup);

const services = ['حشوة', 'قلع', 'تقويم', 'تبييض'].map((name): ComboboxItem => ({ key: name, textValue: name }));

/**
 * Feeds each new selection back as `selectedKeys`; `chosen` counts for the first render alone.
 */
function Labels({ chosen }: { chosen: ComboboxItem[] }) {
  const [selected, setSelected] = useState(chosen);
  return (
    <SafeAreaProvider initialMetrics={windowMetrics}>
      <MultiSelect label="الوسوم" items={services} selectedKeys={selected} onSelectionChange={setSelected} />
    </SafeAreaProvider>
  );
}

it('has a close button on touch screens, since the list stays open for further choices', async () => {
  isMouseDrivenUi$.set(false);
  const user = userEvent.setup();
  render(<Labels chosen={[]} />);
  await user.click(screen.getByRole('combobox'));
  await user.click(await screen.findByRole('button', { name: 'إغلاق' }));
  // The list may leave the document some time after the press, so its absence is awaited.
  await waitFor(() => expect(screen.queryByRole('listbox')).toBeNull());
});

it('names the row in the sheet that is opened from it', async () => {
  isMouseDrivenUi$.set(false);
  const user = userEvent.setup();
  render(
    <RowNameContext value="رنا الحلبي">
      <Labels chosen={[]} />
    </RowNameContext>,
  );
  await user.click(screen.getByRole('combobox'));
  // The sheet's name is the picker's label, a colon and the row's name from the context.
  expect(await screen.findByRole('dialog', { name: 'الوسوم: رنا الحلبي' })).toBeTruthy();
  // `getByText` matches an element's full text, so the row's name must also stand in an element by
  // itself, apart from the label.
  expect(screen.getByText('رنا الحلبي')).toBeTruthy();
});

// The first right arrow leads from the picker to the last chip, the second to the one before it.
// Removing the third of four chips moves the focus to the fourth; removing that one, now the last,
// moves it back to the second. When the final chip goes, the picker itself gets the focus and its
// name is the bare label.
it('removes chosen items by keyboard, one after the other, without opening the list', async () => {
  const user = userEvent.setup();
  render(<Labels chosen={services} />);
  const focused = () => document.activeElement?.getAttribute('aria-label');
  const seen = [];
  // Each entry is one step, after which the focused element's name is noted, so `seen` has one
  // name per entry.
  for (const key of [
    '{Tab}',
    '{ArrowRight}{ArrowRight}',
    '{Delete}',
    '{Enter}',
    '{ArrowRight}',
    '{Backspace}',
    '{Delete}',
  ]) {
    await user.keyboard(key);
    seen.push(focused());
  }
  const all = 'الوسوم: حشوة، قلع، تقويم، تبييض';
  expect(seen).toEqual([all, 'إزالة تقويم', 'إزالة تبييض', 'إزالة قلع', 'إزالة حشوة', 'إزالة قلع', 'الوسوم']);
  expect(screen.queryByRole('listbox')).toBeNull();
});

/**
 * Keys count from 0 and texts from 1: "شهر 7" has the key "6". Twelve items reach the default
 * minimum of 10, so this list offers a search.
 */
const months = [...Array(12).keys()].map((index): ComboboxItem => ({ key: `${index}`, textValue: `شهر ${index + 1}` }));

function MonthAndNote() {
  const [month, setMonth] = useState<ComboboxItem | null>(null);
  return (
    <SafeAreaProvider initialMetrics={windowMetrics}>
      <Select label="الشهر" items={months} selectedKey={month} onSelectionChange={setMonth} />
      <input aria-label="ملاحظات" />
    </SafeAreaProvider>
  );
}

it('is filled in like any field: by typing, Tab and Delete', async () => {
  isMouseDrivenUi$.set(true);
  const user = userEvent.setup();
  render(<MonthAndNote />);
  const picker = () => screen.getByRole('combobox').getAttribute('aria-label');
  await user.tab();
  // Typing on the closed picker opens it and searches; the text matches a single month, which
  // Enter takes.
  await user.keyboard('شهر 7{Enter}');
  expect(picker()).toBe('الشهر: شهر 7');
  // Shift is held down during the second Tab, which leads back to the picker, so that the
  // following Delete meets the picker and not the note.
  await user.keyboard('{Tab}مساءً{Shift>}{Tab}{/Shift}');
  expect(screen.getByRole('textbox')).toHaveProperty('value', 'مساءً');
  await user.keyboard('{Delete}');
  expect(picker()).toBe('الشهر');
  await user.keyboard('4{Enter}');
  await user.click(screen.getByRole('button', { name: 'تفريغ الشهر' }));
  // The focus must be on the picker after the click, so that the user can go on typing there.
  expect(document.activeElement).toBe(screen.getByRole('combobox'));
});

/**
 * Five entries are below the minimum of 10, so no search field is offered and typed letters are
 * matched with the beginnings of words. The second heading covers both SYP and the safe.
 */
const wallets: ComboboxItem[] = [
  { key: 'header:USD', type: 'group_header', textValue: 'دولار أمريكي' },
  { key: 'USD', textValue: 'المحفظة الافتراضية ($)' },
  { key: 'header:SYP', type: 'group_header', textValue: 'ليرة سورية' },
  { key: 'SYP', textValue: 'المحفظة الافتراضية (ل.س)' },
  { key: 'safe', textValue: 'خزنة 5' },
];

/**
 * Starts with the USD wallet chosen. While loading, the list has just the first heading and that
 * wallet. `output` has the role `status`, through which the tests read the chosen key.
 */
function WalletAndNote({ isLoading = false }) {
  const [wallet, setWallet] = useState<ComboboxItem | null>(wallets[1] ?? null);
  const list = isLoading ? ({ items: wallets.slice(0, 2), loadingState: 'loading' } as const) : { items: wallets };
  return (
    <SafeAreaProvider initialMetrics={windowMetrics}>
      <Select label="المحفظة" {...list} selectedKey={wallet} onSelectionChange={setWallet} />
      <input aria-label="ملاحظات" />
      <output>{wallet?.key}</output>
    </SafeAreaProvider>
  );
}

// The letter "ل" begins a word of the second heading, which keeps all items below it, and SYP is
// the first of these. "5" leaves USD chosen although "خزنة 5" has such a word.
it.each([
  ['a letter takes the first choice with such a word', 'ل{Enter}{Tab}', 'SYP'],
  ['Tab takes it, too', 'خز{Tab}', 'safe'],
  ['letters also lead through an open list', '{Enter}خ{Enter}{Tab}', 'safe'],
  ['an article may be left out', 'محفظة{Tab}', 'USD'],
  ['digits are meant for another field', '5{Tab}', 'USD'],
  ['other words take nothing', 'لا حاجة{Enter}{Tab}', 'USD'],
])('is filled in by typing where the list is short: %s', async (_, keys, chosen) => {
  isMouseDrivenUi$.set(true);
  const user = userEvent.setup();
  render(<WalletAndNote />);
  await user.tab();
  await user.keyboard(keys);
  // This arrives in the note only if the keys before it have closed the list and moved the focus
  // on.
  await user.keyboard('نقداً');
  expect(screen.getByRole('textbox', { name: 'ملاحظات' })).toHaveProperty('value', 'نقداً');
  expect(screen.getByRole('status').textContent).toBe(chosen);
});

it('takes with Tab what is typed for a short list that still loads, and goes on to the next field', async () => {
  isMouseDrivenUi$.set(true);
  // jsdom draws nothing, and lacks this.
  Element.prototype.checkVisibility ??= () => true;
  const user = userEvent.setup();
  const { rerender } = render(<WalletAndNote isLoading />);
  await user.tab();
  // Nothing loaded so far begins like this, so the choice has to wait for the full list that the
  // rerender brings.
  await user.keyboard('خز{Tab}');
  rerender(<WalletAndNote />);
  await waitFor(() => expect(document.activeElement).toBe(screen.getByRole('textbox', { name: 'ملاحظات' })));
  expect(screen.getByRole('status').textContent).toBe('safe');
});
