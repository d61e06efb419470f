/*
 * Opens the patient filter in a test clinic and checks what is listed, in which order, and what is
 * passed on as the selection. Three patients belong to the clinic and a fourth to another one, so
 * each list also shows that the organizations stay apart. A small wrapper holds the selection as a
 * real screen would.
 */
import { screen, waitFor, within } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { PatientQuickFilterPopover } from './PatientQuickFilterPopover';

vi.mock('@legendapp/list/react-native', () => import('#test/legendList'));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  // The id also sets the day of `updated_at`, so patient 3 is the latest changed and patient 1 the
  // earliest. The expected lists rely on that order for the patients who aren't pinned.
  const add = (id: string, first_name: string, last_name: string, organization_id = 'clinic') =>
    clinic.db
      .insertInto('patient_profiles')
      .values({ id, first_name, last_name, organization_id, updated_at: `2026-01-0${id}`, created_at: '' } as never)
      .execute();
  await add('3', 'أحمد', 'العلي');
  await add('2', 'سميرة', 'حدّاد');
  await add('1', '', '');
  await add('4', 'أحمد', 'الغريب', 'elsewhere');
});
afterEach(() => clinic.close());

/**
 * Copied out of the wrapper on each render, so that tests can read the ids last passed to
 * `onChange`.
 */
let chosen: string[];
function Filter({ initial }: { initial: string[] }) {
  const [ids, setIds] = useState(initial);
  chosen = ids;
  return <PatientQuickFilterPopover selectedIds={ids} onChange={setIds} queryName="test" testIDPrefix="patients" />;
}

/**
 * Reads each row as its label followed by its checked state, in document order, so one comparison
 * covers names, order and ticks.
 */
const names = () =>
  screen.queryAllByRole('checkbox').map((box) => `${box.getAttribute('aria-label')} ${box.ariaChecked}`);

it('lists the patients selected before opening first, and keeps the order when more are ticked', async () => {
  const user = await clinic.show(<Filter initial={['2']} />);
  await user.click(screen.getByRole('button', { name: 'مريض واحد محدد' }));
  await waitFor(() => expect(names()).toEqual(['سميرة حدّاد true', 'أحمد العلي false', '(بدون اسم) false']));
  await user.click(screen.getByRole('checkbox', { name: '(بدون اسم)' }));
  // The third row is now ticked but still third, although the selected patient 2 is at the top:
  // only the selection from the opening is pinned.
  expect(names()).toEqual(['سميرة حدّاد true', 'أحمد العلي false', '(بدون اسم) true']);
  expect(chosen).toEqual(['2', '1']);
});

it('does not list selected patients of another clinic or deleted ones, and can clear them', async () => {
  // Neither id can be shown: "4" belongs to another organization and "gone" has no row. The pill
  // still counts both, because it counts ids and not patients found, and clearing removes both.
  const user = await clinic.show(<Filter initial={['4', 'gone']} />);
  await user.click(screen.getByRole('button', { name: 'مريضان محددان' }));
  await waitFor(() => expect(names()).toHaveLength(3));
  const layer = within(screen.getByTestId('patients-layer'));
  expect(layer.queryByText(/الغريب/)).toBeNull();
  await user.click(layer.getByRole('button', { name: 'إزالة التصفية' }));
  expect(chosen).toEqual([]);
});
