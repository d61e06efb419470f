import { act, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { ComboBox } from './ComboBox';
import { newItemText } from './comboboxItem';

const ARRIVING = /قد تظهر نتائج بعد قليل/;

it('says that more matches may come during the first sync, besides offering to add a new item', async () => {
  const clinic = await openTestClinic();
  clinic.changeStatus({ isFirstSyncCompleted: false });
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
  act(() => clinic.changeStatus({ isFirstSyncCompleted: true }));
  expect(screen.queryByText(ARRIVING)).toBeNull();
  screen.getByRole('option', { name: /إضافة معالجة/ });
  await clinic.close();
});

it('says that the items could not be read, not that none match', async () => {
  const clinic = await openTestClinic();
  const picker = { label: 'المخبر', items: [], inputValue: '', onInputChange: vi.fn(), onSelectionChange: vi.fn() };
  const newItem = { textValue: () => newItemText('إضافة مخبر')(''), onPress: vi.fn() };
  const user = await clinic.show(<ComboBox {...picker} newItem={newItem} error={new Error('The database is busy')} />);
  await user.click(screen.getByRole('combobox'));
  await screen.findByText('تعذّر عرض القائمة');
  await clinic.close();
});
