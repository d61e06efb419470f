/*
 * The tests render the actions of `useLabActions` as plain buttons and click them against a test
 * clinic with a real database. Clipboard and links are mocked, so calls and copies can be checked
 * without a device. They cover which actions are offered, what is tracked, and what the user is
 * asked before a lab is archived.
 */
import { screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { isMouseDrivenUi$ } from '#/library/theme/scaling';
import { openTestClinic } from '#test/openTestClinic';
import { type ActionLab, useLabActions } from './useLabActions';

/**
 * Vitest moves `vi.mock` above the imports, so the mocks that its factories use must be hoisted as
 * well.
 */
const device = vi.hoisted(() => ({ copy: vi.fn(), open: vi.fn() }));
vi.mock('#/device/clipboard', () => ({ copyToClipboard: device.copy }));
vi.mock('#/device/links', () => ({ links: { open: device.open } }));

const MOBILE = '+963933123456';
const LANDLINE = '+963112363000';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  // This is state shared by the whole module, so it is set before each test.
  isMouseDrivenUi$.set(false);
  // `mockReset` also drops the implementation, so the successful result has to be given again.
  device.copy.mockReset().mockResolvedValue(true);
  device.open.mockReset().mockResolvedValue(undefined);
  // Archiving updates a row, so the lab must exist under the id that `labWith` uses.
  await clinic.insert('labs', { id: 'noor', organization_id: 'clinic' });
});
afterEach(() => clinic.close());

const labWith = (phone_numbers: string[], archived_at: string | null = null): ActionLab => ({
  id: 'noor',
  archived_at,
  phone_numbers,
});

/**
 * The action's id becomes the test id, which lets `offered` list the actions in the order of the
 * page.
 */
function Actions({ lab }: { lab?: ActionLab }) {
  const { actions } = useLabActions(lab);
  return actions.map(({ id, label, actionType, onPress }) => (
    <button key={id} type="button" onClick={onPress} data-testid={id}>
      {actionType ? `${label} (${actionType})` : label}
    </button>
  ));
}
const offered = () => screen.queryAllByRole('button').map(({ dataset }) => dataset.testid);

// Blank numbers are skipped before numbering: the mobile is third in the array but gets `phone-1`.
// WhatsApp is offered for the mobile alone and has its own count, hence `whatsapp-0`.
it.each<[string, ActionLab | undefined, string[]]>([
  ['no lab yet', undefined, []],
  ['a lab without numbers', labWith(['', ' ']), ['edit', 'archive']],
  ['an archived lab', labWith([], '2026-01-01'), ['edit', 'unarchive']],
  [
    'a landline before a mobile',
    labWith([LANDLINE, '', MOBILE]),
    ['phone-0', 'phone-1', 'copy-0', 'copy-1', 'whatsapp-0', 'edit', 'archive'],
  ],
])('offers the possible actions for %s', async (_case, lab, expected) => {
  await clinic.show(<Actions lab={lab} />);
  expect(offered()).toEqual(expected);
});

it('calls the lab, confirms that its number was copied, and reports a failure', async () => {
  const user = await clinic.show(<Actions lab={labWith([LANDLINE])} />);
  await user.click(screen.getByText('اتصال برقم الهاتف (primary)'));
  await user.click(screen.getByText('نسخ رقم الهاتف'));
  await screen.findByText('نُسِخ الرقم');
  // The confirmation replaces the label for a while. Waiting for the old label takes longer than
  // the default timeout of one second may allow.
  await screen.findByText('نسخ رقم الهاتف', {}, { timeout: 5_000 });
  expect(device.open).toHaveBeenCalledExactlyOnceWith(`tel:${LANDLINE}`);
  const usage = { labId: 'noor' };
  expect(clinic.track.mock.calls).toEqual([
    ['lab:called', usage],
    ['lab:copied_phone', usage],
  ]);

  device.open.mockRejectedValueOnce(new Error('no such app'));
  await user.click(screen.getByText('اتصال برقم الهاتف (primary)'));
  await screen.findByText('لم نستطع فتح تطبيق الهاتف.');
  await user.click(screen.getByText('إلغاء'));
  // Still the two events from before: a call that could not be opened is not tracked.
  expect(clinic.track).toHaveBeenCalledTimes(2);
});

it('names what the clinic still owes a lab before archiving it', async () => {
  await clinic.insert('treatments', { id: 'crown' });
  const work = { lab_id: 'noor', treatment_id: 'crown', amount: 100 };
  await clinic.insert(
    'lab_work_items',
    { ...work, id: 'dollars', currency: 'USD' },
    { ...work, id: 'euros', currency: 'EUR' },
  );
  // The amount is part of the id because the dollar work is paid twice, with 40 and then 60.
  const pay = (lab_work_item_id: string, currency: 'USD' | 'EUR', amount: number) =>
    clinic.insert('transactions', {
      id: `for ${lab_work_item_id} ${amount}`,
      kind: 'paid_by_organization_as_expense',
      ...{ lab_work_item_id, currency, amount, paid_at: '2026-03-01' },
    });
  await pay('dollars', 'USD', 40);
  await pay('euros', 'EUR', 100);
  const user = await clinic.show(<Actions lab={labWith([])} />);
  // Waits until the dialog is gone, so that the next call can't read the text of the previous one.
  const ask = async () => {
    await user.click(screen.getByTestId('archive'));
    const text = (await screen.findByTestId('question-dialog')).textContent;
    await user.click(screen.getByText('إلغاء'));
    await waitFor(() => expect(screen.queryByTestId('question-dialog')).toBeNull());
    return text;
  };
  // Of 100 USD, 40 are paid, which leaves 60. The euros are paid in full, so the pattern allows no
  // further digit after the 60.
  expect(await ask()).toMatch(/ما زال له عند العيادة 60\s[^\d]*$/);
  await pay('dollars', 'USD', 60);
  expect(await ask()).not.toContain('ما زال له');
});

it('archives after a confirmation, and restores without one', async () => {
  const archivedAt = async () =>
    (await clinic.db.selectFrom('labs').select('archived_at').executeTakeFirstOrThrow()).archived_at;
  // Both components get fixed props for the same row, so each button stays available whatever the
  // database holds.
  const user = await clinic.show(
    <>
      <Actions lab={labWith([])} />
      <Actions lab={labWith([], '2026-01-01')} />
    </>,
  );
  await user.click(screen.getByTestId('archive'));
  // The click has only opened the question; nothing is written until it is confirmed.
  expect(await archivedAt()).toBeNull();
  await user.click(await screen.findByRole('button', { name: 'أرشفة' }));
  await waitFor(async () => expect(await archivedAt()).toBeTruthy());
  await user.click(screen.getByTestId('unarchive'));
  await waitFor(async () => expect(await archivedAt()).toBeNull());
});
