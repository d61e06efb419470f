/*
 * Checks that counterparts already found stay on screen while a longer list of transfers is being
 * read. The rows are in an observable, so the test can add one to the mounted component, which
 * prints the ids of the counterparts.
 */
import { observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import { act, screen } from '@testing-library/react';
import { beforeEach, expect, it } from 'vitest';
import { moneyRow } from '#test/moneyRow';
import { openTestClinic } from '#test/openTestClinic';
import type { TransactionListRow } from '../list/TransactionListRow';
import { useTransferCounterparts } from './useTransferCounterparts';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  // Vitest calls a function returned from `beforeEach` after the test, which closes the clinic.
  return clinic.close;
});

const rows$ = observable<TransactionListRow[]>([]);
function OtherSides() {
  const rows = useValue(rows$);
  const counterparts = useTransferCounterparts(rows);
  return <p data-testid="others">{rows.flatMap(({ id }) => counterparts.get(id)?.id ?? []).join()}</p>;
}

it('keeps the other sides of transfers while those of further ones are read', async () => {
  // Both sides of two transfers are stored, but the list gets only the "into" sides.
  const sides = ['first', 'second'].flatMap((transfer_group_id) => [
    { id: `into ${transfer_group_id}`, transfer_group_id },
    { id: `out of ${transfer_group_id}`, transfer_group_id },
  ]);
  await clinic.insert('transactions', ...sides);
  rows$.set([moneyRow({ id: 'into first', transfer_group_id: 'first' })]);
  await clinic.show(<OtherSides />);
  await screen.findByText('out of first');
  act(() => rows$.set((rows) => [...rows, moneyRow({ id: 'into second', transfer_group_id: 'second' })]));
  // Deliberately doesn't wait: it looks at the moment between the new row and its counterpart.
  expect(screen.getByTestId('others').textContent).toBe('out of first');
  await screen.findByText('out of first,out of second');
});
