/*
 * Checks which text stands in for a list without rows as its query and the first sync go on. The
 * tests drive one mounted component from outside: `state$` holds the query's state and the filter
 * flag, and `clinic.changeStatus` changes the sync.
 */
import { observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import { act, screen } from '@testing-library/react';
import UserRound from 'lucide-react-native/icons/user-round';
import type { ComponentProps } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { stateIcon } from '../NonIdealState';
import { Text } from '../Text';
import { NoRows } from './NoRows';

type State = Pick<ComponentProps<typeof NoRows>, 'isFiltered'> & { isLoading?: boolean; error?: unknown };

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
afterEach(() => clinic.close());

const NOTHING_FOUND = 'لا نتائج مطابقة';
const NONE_YET = 'لا مرضى بعد';
const FAILURE = 'تعذّر عرض المرضى';

/**
 * Resolves at once, unless a test replaces its next result.
 */
const reload = vi.fn(() => Promise.resolve<unknown>(undefined));
const state$ = observable<State>({ isFiltered: false });

function List() {
  const { isFiltered, isLoading = false, error } = useValue(state$);
  return (
    <NoRows
      name="المرضى"
      icon={stateIcon(UserRound)}
      list={{ isLoading, error, reload }}
      isFiltered={isFiltered}
      onClearFilters={vi.fn()}
    >
      <Text>{NONE_YET}</Text>
    </NoRows>
  );
}

// Each case first settles in `before`, which the component remembers, and then loads in `after`.
// From filtered to filtered the old text stays; from filtered to unfiltered the flags differ, and
// a spinner replaces it.
it.each<[string, before: State, after: State, shown: string | null]>([
  ['keeps "nothing found" while a changed search loads', { isFiltered: true }, { isFiltered: true }, NOTHING_FOUND],
  ['shows no empty state while the list without filters is loading', { isFiltered: true }, { isFiltered: false }, null],
  ['shows no "nothing found" while the first search loads', { isFiltered: false }, { isFiltered: true }, null],
  ['hides a failure while the list is loaded again', { isFiltered: true, error: 'broken' }, { isFiltered: true }, null],
])('%s', async (_, before, after, shown) => {
  state$.set(before);
  await clinic.show(<List />);
  // The former error is kept while loading, as in the last case: "broken" together with
  // `isLoading` has to show none of the texts.
  act(() => state$.set({ ...after, isLoading: true, error: before.error }));
  const seen = [NOTHING_FOUND, NONE_YET, FAILURE].filter((text) => screen.queryByText(text));
  expect(seen).toEqual(shown ? [shown] : []);
});

it('shows no empty state until the list was read once more after the first sync', async () => {
  state$.set({ isFiltered: false });
  let finish = (_: unknown) => {};
  // Holds back one reload until `finish` is called, so that the test can look at the time between
  // the sync and the end of the reading.
  reload.mockReturnValueOnce(new Promise((resolve) => (finish = resolve)));
  clinic.changeStatus({ isFirstSyncCompleted: false });
  await clinic.show(<List />);
  screen.getByText(/للمرة الأولى/);
  act(() => clinic.changeStatus({ isFirstSyncCompleted: true }));
  // The sync is complete, but the reload is still pending, so the text of the first sync has to
  // stay.
  screen.getByText(/للمرة الأولى/);
  // The asynchronous `act` lets the promise's callbacks and the rendering they cause finish before
  // the last check.
  await act(async () => finish(undefined));
  screen.getByText(NONE_YET);
});
