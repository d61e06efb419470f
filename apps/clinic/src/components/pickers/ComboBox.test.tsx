/*
 * Drives the pickers by keyboard, as a user would, and checks which item Enter chooses. Small
 * wrapper components play the caller: they keep the typed text and filter the items by it, so that
 * each key press goes through the whole round from search field to new rows. Key and name are the
 * same for the items here, which makes the expected keys readable.
 */
import { cleanup, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { windowMetrics } from '#test/windowMetrics';
import { ComboBox, MultiComboBox } from './ComboBox';
import { type ComboboxItem, filterItems, newItemText } from './comboboxItem';

const patients = ['هدى منصور', 'هدى خليل', 'رنا'].map((name): ComboboxItem => ({ key: name, textValue: name }));
const choose = vi.fn();
const add = vi.fn();
// `choose` and `add` are shared by the tests, and calls left from one would count in the next.
beforeEach(() => vi.clearAllMocks());
afterEach(cleanup);

/** Shows the rows for `found`, the text whose search is finished. */
function Patients({ found }: { found?: string }) {
  const [text, setText] = useState('');
  return (
    <SafeAreaProvider initialMetrics={windowMetrics}>
      <ComboBox
        label="المريض"
        items={filterItems(patients, found ?? text)}
        inputValue={text}
        onInputChange={setText}
        loadingState={found === undefined || found === text ? 'idle' : 'loading'}
        onSelectionChange={(item) => choose(item?.key)}
        newItem={{ textValue: () => newItemText('إضافة مريض')(text), onPress: ({ inputValue }) => add(inputValue) }}
      />
    </SafeAreaProvider>
  );
}

// With "هدى" the list holds the new entry, then two matches, and marks the first match. ArrowDown
// leads to the second, ArrowUp to the new entry in front. "سلمى" matches nobody, so the new entry
// is marked at once.
it.each<[typed: string, chosen: string[], added: string[]]>([
  ['هدى', ['هدى منصور'], []],
  ['هدى{ArrowDown}', ['هدى خليل'], []],
  ['هدى{ArrowUp}', [], ['هدى']],
  ['سلمى', [], ['سلمى']],
  ['', ['هدى منصور'], []],
])('Enter takes the first match, the row that arrows lead to, or a new one: "%s"', async (typed, chosen, added) => {
  const user = userEvent.setup();
  render(<Patients />);
  await user.click(screen.getByRole('combobox'));
  await screen.findByRole('listbox');
  await user.keyboard(`${typed}{Enter}`);
  // Both lists are compared, so a case also fails if Enter chooses and adds.
  expect([choose.mock.calls.flat(), add.mock.calls.flat()]).toEqual([chosen, added]);
});

it.each([
  ['رنا', [['رنا']]],
  ['سلمى', []],
])(
  'waits for the results of a running search before Enter chooses, and then adds nothing: "%s"',
  async (typed, chosen) => {
    const user = userEvent.setup();
    // `found` stays '' while the text grows, which keeps the picker loading until `found` equals
    // the typed text.
    const { rerender } = render(<Patients found="" />);
    await user.click(screen.getByRole('combobox'));
    await screen.findByRole('listbox');
    // The second Enter only replaces the first as the one that waits; it must not lead to a second
    // choice.
    await user.keyboard(`${typed}{Enter}{Enter}`);
    expect(choose).not.toHaveBeenCalled();
    rerender(<Patients found={typed} />);
    // No waiting is needed here: the list answers the earlier Enter in a layout effect of this
    // very render.
    expect(choose.mock.calls).toEqual(chosen);
    expect(add).not.toHaveBeenCalled();
  },
);

it('leaves the mark on the row that arrows have reached when a colleague adds another above it', async () => {
  const user = userEvent.setup();
  const draw = (items: ComboboxItem[]) => (
    <SafeAreaProvider initialMetrics={windowMetrics}>
      <ComboBox
        label="المريض"
        items={items}
        inputValue=""
        onInputChange={() => {}}
        onSelectionChange={(item) => choose(item?.key)}
      />
    </SafeAreaProvider>
  );
  const { rerender } = render(draw(patients));
  await user.click(screen.getByRole('combobox'));
  await screen.findByRole('listbox');
  // Moves the mark from the first patient to the second, at index 1.
  await user.keyboard('{ArrowDown}');
  // The second patient is now at index 2. A mark kept by index would choose the first one.
  rerender(draw([{ key: 'سلمى', textValue: 'سلمى' }, ...patients]));
  await user.keyboard('{Enter}');
  expect(choose.mock.calls).toEqual([['هدى خليل']]);
});

/**
 * Names with digits matter: after Enter, a digit can be taken for the next field's amount instead
 * of the search.
 */
const chairs = ['A1', 'A2', '31', '32'].map((name): ComboboxItem => ({ key: name, textValue: name }));

function Chairs() {
  const [text, setText] = useState('');
  const [chosen, setChosen] = useState<readonly ComboboxItem[]>([]);
  return (
    <SafeAreaProvider initialMetrics={windowMetrics}>
      <MultiComboBox
        label="الكراسي"
        items={filterItems(chairs, text)}
        inputValue={text}
        onInputChange={setText}
        selectedKeys={chosen}
        onSelectionChange={setChosen}
      />
    </SafeAreaProvider>
  );
}

// In the last case "A9" finds none, and Backspace shows that the search goes on, so the "1"
// completes "A1". In the same way "39" becomes "31".
it.each([
  ['each choice', 'A1{Enter}A2{Enter}31{Enter}32{Enter}'],
  ['a second Enter', 'A1{Enter}{Enter}A2{Enter}{Enter}31{Enter}{Enter}32{Enter}'],
  ['an Enter that found none', 'A9{Enter}{Backspace}1{Enter}A2{Enter}39{Enter}{Backspace}1{Enter}32{Enter}'],
])('searches for another one after %s, also by digits', async (_what, keys) => {
  const user = userEvent.setup();
  render(<Chairs />);
  await user.click(screen.getByRole('combobox'));
  await screen.findByRole('listbox');
  await user.keyboard(`${keys}{Escape}`);
  // The trigger's name joins the chosen items in order, so a chair that was missed or taken out
  // again would show.
  await screen.findByRole('combobox', { name: 'الكراسي: A1، A2، 31، 32' });
});
