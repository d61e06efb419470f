import { cleanup, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, expect, it } from 'vitest';
import { isMouseDrivenUi$ } from '#/library/theme/scaling';
import { windowMetrics } from '#test/windowMetrics';
import { RowNameContext } from '../rowName';
import type { ComboboxItem } from './comboboxItem';
import { MultiSelect } from './Select';

afterEach(cleanup);

const services = ['حشوة', 'قلع', 'تقويم', 'تبييض'].map((name): ComboboxItem => ({ key: name, textValue: name }));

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
  expect(await screen.findByRole('dialog', { name: 'الوسوم: رنا الحلبي' })).toBeTruthy();
  expect(screen.getByText('رنا الحلبي')).toBeTruthy();
});

it('removes chosen items by keyboard, one after the other, without opening the list', async () => {
  const user = userEvent.setup();
  render(<Labels chosen={services} />);
  const focused = () => document.activeElement?.getAttribute('aria-label');
  await user.tab();
  const seen = [focused()];
  for (const key of ['{ArrowLeft}', '{Delete}', '{Enter}', '{Backspace}', '{Delete}']) {
    await user.keyboard(key);
    seen.push(focused());
  }
  expect(seen).toEqual(['إزالة حشوة', 'إزالة قلع', 'إزالة تقويم', 'إزالة تبييض', 'إزالة حشوة', 'الوسوم']);
  expect(screen.queryByRole('listbox')).toBeNull();
});
