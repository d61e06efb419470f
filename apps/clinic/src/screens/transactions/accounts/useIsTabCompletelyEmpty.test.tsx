/*
 * Checks the hook against a test clinic's database, through a small component that prints its
 * answer as text. One test follows a tab from empty to filled, the other covers the two reasons
 * for which a tab without rows must not be called empty.
 */
import { screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { Text } from '#/components/Text';
import type { BuildListQuery } from '#/library/lists/paging/ListQuery';
import { openTestClinic } from '#test/openTestClinic';
import { useHasAnyRows } from './useHasAnyRows';
import { useIsTabCompletelyEmpty } from './useIsTabCompletelyEmpty';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
afterEach(() => clinic.close());

/**
 * Kept outside the component so that it is the same function at every render, as the hook
 * requires.
 */
const buildUnfilteredQuery: BuildListQuery<unknown> = (db) =>
  db.selectFrom('lab_work_items').selectAll().orderBy('created_at');

function Tab({ hasActiveFilters = false }) {
  const isEmpty = useIsTabCompletelyEmpty({ buildUnfilteredQuery, name: 'test', hasActiveFilters });
  // Nothing is shown before the query has answered; otherwise the tests could find the "not empty"
  // of a list that is still loading.
  const isRead = useHasAnyRows(buildUnfilteredQuery, 'test') !== undefined;
  return isRead && <Text>{isEmpty ? 'empty' : 'not empty'}</Text>;
}

it('calls a tab empty until its first row comes', async () => {
  await clinic.show(<Tab />);
  await screen.findByText('empty');
  await clinic.insert('lab_work_items', { id: 'crown' });
  await clinic.sync();
  await screen.findByText('not empty');
});

it.each([
  ['filters hide what it has', true, true],
  ['the first rows are still on their way', false, false],
])('never calls a tab empty while %s', async (_, isFirstSyncCompleted, hasActiveFilters) => {
  clinic.currentStatus.isFirstSyncCompleted = isFirstSyncCompleted;
  await clinic.show(<Tab hasActiveFilters={hasActiveFilters} />);
  expect((await screen.findByText(/empty/)).textContent).toBe('not empty');
});
