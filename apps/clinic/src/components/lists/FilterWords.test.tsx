import { screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { DescribeFilter } from '#/library/export/ExportConfig';
import { openTestClinic } from '#test/openTestClinic';
import { FilterWords } from './FilterWords';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
afterEach(() => clinic.close());

const describers = {
  archived: () => 'الأرشيف',
  doctors: (async (ids) => `الطبيب: ${ids.join('، ')}`) satisfies DescribeFilter<string[]>,
  today: () => 'مواعيد اليوم',
};

it('describes the filters in the describers’ order, and clears them', async () => {
  const clear = vi.fn();
  const user = await clinic.show(
    <FilterWords
      describers={describers}
      filters={{ today: false, doctors: ['سامر'], archived: true }}
      onClear={clear}
    />,
  );
  await screen.findByText('الأرشيف · الطبيب: سامر');
  await user.click(screen.getByRole('button', { name: 'إزالة التصفية' }));
  expect(clear).toHaveBeenCalledOnce();
});
