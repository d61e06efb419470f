import { useEffect } from 'react';
import { type DayAxis, dayTimeToDate } from '../dayAxis';
import type { DayTimeSpan } from '../dayTime';

type Options = {
  /** The days of the shown page. */
  axis: DayAxis;
  /** Called with the start of the last pending creation. */
  onActiveDateChange?: (date: Date) => void;
  pendingCreationTimes: readonly DayTimeSpan[];
  setPendingCreationTimes: (spans: readonly never[]) => void;
};

// A constant, so that setting it again renders nothing.
const NOTHING: readonly never[] = [];

/** For the owner of a week view's pending creations: discards them with their page, and tells when the last begins. */
export const useAutoSetActiveDate = ({
  axis,
  onActiveDateChange,
  pendingCreationTimes,
  setPendingCreationTimes,
}: Options) => {
  const origin = axis.rangeStart.getTime();
  // biome-ignore lint/correctness/useExhaustiveDependencies: another page discards them
  useEffect(() => setPendingCreationTimes(NOTHING), [origin, setPendingCreationTimes]);

  const latest = pendingCreationTimes.at(-1);
  useEffect(() => {
    if (latest) onActiveDateChange?.(dayTimeToDate(axis, latest.start));
  }, [latest, axis, onActiveDateChange]);
};
