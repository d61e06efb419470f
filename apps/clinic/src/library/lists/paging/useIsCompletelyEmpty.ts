import { useState } from 'react';

type ListState = { isLoading: boolean; rowCount: number; hasActiveFilters: boolean };

/** A list that is loading again stays what it was: its empty state must not flash up. */
export const nextIsCompletelyEmpty = (previous: boolean, { isLoading, rowCount, hasActiveFilters }: ListState) => {
  if (hasActiveFilters || rowCount > 0) return false;
  return isLoading ? previous : true;
};

/** Whether a list is empty by itself, not because its filters hide everything. */
export const useIsCompletelyEmpty = ({ initial = false, ...state }: ListState & { initial?: boolean }) => {
  const [isEmpty, setIsEmpty] = useState(initial);
  const next = nextIsCompletelyEmpty(isEmpty, state);
  if (next !== isEmpty) setIsEmpty(next);
  return next;
};
