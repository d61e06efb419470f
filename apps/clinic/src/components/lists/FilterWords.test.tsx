/*
 * Mounts the filter description in a test clinic that is opened before each test and closed after
 * it. One test covers the order of the words and the button that clears them, the other a
 * description that fails after an earlier one succeeded.
 */
import { observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import { act, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { DescribeFilter } from '#/library/export/ExportConfig';
import { openTestClinic } from '#test/openTestClinic';
import { FilterWords } from './FilterWords';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
afterEach(() => clinic.close());

/**
 * `doctors` is asynchronous and the others are not, so both kinds of describer are covered.
 */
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
  // `today` is false and adds no words. `doctors` stands before `archived` in the filters, yet the
  // order of the describers decides.
  await screen.findByText('الأرشيف · الطبيب: سامر');
  await user.click(screen.getByRole('button', { name: 'إزالة التصفية' }));
  expect(clear).toHaveBeenCalledOnce();
});

const doctor$ = observable('سامر');
const describeDoctor: DescribeFilter<string> = (name) => {
  if (name !== 'سامر') throw new Error('The doctor cannot be read');
  return `الطبيب: ${name}`;
};
const DoctorWords = () => (
  <FilterWords describers={{ doctor: describeDoctor }} filters={{ doctor: useValue(doctor$) }} onClear={vi.fn()} />
);

it('drops the former words when other filters cannot be described', async () => {
  await clinic.show(<DoctorWords />);
  await screen.findByText('الطبيب: سامر');
  // The other name changes the serialised filters, so they are described again; this time the
  // describer throws, and the words are emptied.
  act(() => doctor$.set('ليلى'));
  await waitFor(() => expect(screen.queryByTestId('filter-words')).toBeNull());
});
