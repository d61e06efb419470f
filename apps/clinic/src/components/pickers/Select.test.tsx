import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { expect, it } from 'vitest';
import { windowMetrics } from '../../../test/windowMetrics';
import { isMouseDrivenUi$ } from '../../library/theme/scaling';
import { MultiSelect } from './Select';

it('gives fingers a way out of a list that stays open for further choices', async () => {
  isMouseDrivenUi$.set(false);
  const user = userEvent.setup();
  render(
    <SafeAreaProvider initialMetrics={windowMetrics}>
      <MultiSelect label="الوسوم" items={[{ key: 'حشوة' }]} selectedKeys={[]} onSelectionChange={() => {}} />
    </SafeAreaProvider>,
  );
  await user.click(screen.getByRole('combobox'));
  await user.click(await screen.findByRole('button', { name: 'إغلاق' }));
  await waitFor(() => expect(screen.queryByRole('listbox')).toBeNull());
});
