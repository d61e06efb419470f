/*
 * Checks what the open list says when it has no items, and what Backspace does to the chosen ones.
 * The pickers run inside a test clinic, whose sync status can be changed while they are shown;
 * each test closes it at its end.
 */
import { act, screen } from '@testing-library/react';
import { useState } from 'react';
import { expect, it, vi } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { ComboBox, MultiComboBox } from './ComboBox';
import { type ComboboxItem, newItemText } from './comboboxItem';

const ARRIVING = /قد تظهر نتائج بعد قليل/;

it('says that more matches may come during the first sync, besides offering to add a new item', async () => {
  const clinic = await openTestClinic();
  clinic.changeStatus({ isFirstSyncCompleted: false });
  // With this entry the list isn't empty, yet the hint must appear: the entry doesn't count during
  // the first sync.
  const newItem = { textValue: () => newItemText('إضافة معالجة')(''), onPress: vi.fn() };
  const user = await clinic.show(
    <ComboBox
      label="المعالجة"
      items={[]}
      inputValue=""
      onInputChange={vi.fn()}
      newItem={newItem}
      onSelectionChange={vi.fn()}
    />,
  );
  await user.click(screen.getByRole('combobox'));
  await screen.findByText(ARRIVING);
  // The change comes from outside a user action, so `act` lets React draw it before the next line
  // looks.
  act(() => clinic.changeStatus({ isFirstSyncCompleted: true }));
  expect(screen.queryByText(ARRIVING)).toBeNull();
  screen.getByRole('option', { name: /إضافة معالجة/ });
  await clinic.close();
});

it('says that the items could not be read, not that none match', async () => {
  const clinic = await openTestClinic();
  const picker = { label: 'المخبر', items: [], inputValue: '', onInputChange: vi.fn(), onSelectionChange: vi.fn() };
  const newItem = { textValue: () => newItemText('إضافة مخبر')(''), onPress: vi.fn() };
  // Only the presence of an error counts; its message isn't shown.
  const user = await clinic.show(<ComboBox {...picker} newItem={newItem} error={new Error('The database is busy')} />);
  await user.click(screen.getByRole('combobox'));
  await screen.findByText('تعذّر عرض القائمة');
  await clinic.close();
});

/**
 * Keeps real state, so that a removed label disappears.
 */
function Labels() {
  const [inputValue, onInputChange] = useState('');
  const [selectedKeys, onSelectionChange] = useState<ComboboxItem[]>([{ key: '1', textValue: 'حسّاسية بنسلين' }]);
  return (
    <MultiComboBox label="الوسوم" items={[]} {...{ inputValue, onInputChange, selectedKeys, onSelectionChange }} />
  );
}

it('keeps what is chosen while Backspace is held to erase the search', async () => {
  const clinic = await openTestClinic();
  const user = await clinic.show(<Labels />);
  // `hidden` also finds the chip while the open list hides the field from the accessibility tree.
  const isChosen = () => screen.queryByRole('button', { name: 'إزالة حسّاسية بنسلين', hidden: true }) !== null;
  await user.tab();
  // Two of the five key presses erase the letters. The other three meet an empty search, but as
  // repeats they remove nothing.
  await user.keyboard('سك{Backspace>5/}');
  expect(screen.getByPlaceholderText('بحث')).toHaveProperty('value', '');
  expect(isChosen()).toBe(true);
  // A new press isn't a repeat, so it removes the label.
  await user.keyboard('{Backspace}');
  expect(isChosen()).toBe(false);
  await clinic.close();
});
