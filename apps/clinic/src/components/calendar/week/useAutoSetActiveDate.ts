import { useEffect } from 'react';
import { type DayAxis, dayTimeToDate } from '../dayAxis';
import type { DayTimeSpan } from '../dayTime';

type Options = {
  /** Of the shown page. */
  axis: DayAxis;
  /** Told when the last of them begins. */
  onActiveDateChange?: (date: Date) => void;
  pendingCreationTimes: readonly DayTimeSpan[];
  setPendingCreationTimes: (spans: readonly never[]) => void;
};

// Always the same: who has nothing already isn't drawn anew.
const NOTHING: readonly never[] = [];

/** For whoever keeps what is being made in a week view: it is given up when another page is shown. */
export const useAutoSetActiveDate = ({
  axis,
  onActiveDateChange,
  pendingCreationTimes,
  setPendingCreationTimes,
}: Options) => {
  const origin = axis.rangeStart.getTime();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the page is what it is about
  useEffect(() => setPendingCreationTimes(NOTHING), [origin, setPendingCreationTimes]);

  const latest = pendingCreationTimes.at(-1);
  useEffect(() => {
    if (latest) onActiveDateChange?.(dayTimeToDate(axis, latest.start));
  }, [latest, axis, onActiveDateChange]);
};
