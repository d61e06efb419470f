/*
 * Checks what the list of labels says when it has no items: the caller's own empty text, or a
 * failure notice if reading them gave an error.
 */
import { screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import LabelChoices from './LabelChoices';

const options = { items: [], inputValue: '', onInputChange: vi.fn(), loadingState: 'idle' } as const;
const texts = { title: 'وسوم المرضى', emptyTitle: 'لا توجد وسوم بعد', emptySubtitle: 'ستظهر هنا' };

it.each([
  ['there are no labels', undefined, ['لا توجد وسوم بعد', 'ستظهر هنا']],
  ['they could not be read', new Error('The database is busy'), ['تعذّر عرض القائمة']],
])('says that %s', async (_, error, expected) => {
  const clinic = await openTestClinic();
  await clinic.show(<LabelChoices {...texts} options={{ ...options, error }} selectedIds={[]} onChange={vi.fn()} />);
  // Title and subtitle are separate texts in one status element, so their contents join without a
  // space.
  expect(screen.getByRole('status').textContent).toBe(expected.join(''));
  await clinic.close();
});
