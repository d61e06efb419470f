import { isSameContent } from '#/utils/isSameContent';

type Field<Value> = { applied: Value | null; current: Value | null; suggestion: Value | null };

export type AutoSuggestDecision<Value> = {
  /** Whether the user has changed the suggested value: then nothing more is suggested. */
  override: boolean;
  /** The value to write into the field; null leaves it as it is. */
  apply: Value | null;
  /** The value to remember as the last suggestion, which is `applied` next time. */
  record: Value | null;
};

const isTakenOver = <Value>({ applied, current }: Pick<Field<Value>, 'applied' | 'current'>) =>
  applied != null && !isSameContent(applied, current);

/** Decides whether a new suggestion is written into a field. */
export const resolveAutoSuggest = <Value>(field: Field<Value>): AutoSuggestDecision<Value> => {
  const { current, suggestion } = field;
  if (isTakenOver(field)) return { override: true, apply: null, record: null };
  return { override: false, apply: isSameContent(current, suggestion) ? null : suggestion, record: suggestion };
};

export type SplitStart<Day, Time> = { date: Day | null; time: Time | null };

export type SplitSuggestDecision<Day, Time> = {
  dateOverridden: boolean;
  timeOverridden: boolean;
  applyDate: Day | null;
  applyTime: Time | null;
  record: SplitStart<Day, Time>;
};

const resolveHalf = <Value>(field: Field<Value>, wasOverridden: boolean) => {
  const { current, suggestion } = field;
  const isOverridden = wasOverridden || isTakenOver(field);
  const offered = isOverridden ? null : suggestion;
  return { isOverridden, apply: isSameContent(current, offered) ? null : offered, record: offered ?? current };
};

/**
 * Like `resolveAutoSuggest`, for a start that is edited as a date and a time. Whoever sets the date still gets times
 * suggested; whoever sets the time means the day that is shown.
 */
export const resolveSplitSuggest = <Day, Time>({
  applied,
  current,
  suggestion,
  dateOverridden,
  timeOverridden,
}: {
  applied: SplitStart<Day, Time>;
  current: SplitStart<Day, Time>;
  suggestion: SplitStart<Day, Time> | null;
  dateOverridden: boolean;
  timeOverridden: boolean;
}): SplitSuggestDecision<Day, Time> => {
  const time = resolveHalf(
    { applied: applied.time, current: current.time, suggestion: suggestion?.time ?? null },
    timeOverridden,
  );
  const isDayMeant = time.isOverridden && current.date !== null;
  const date = resolveHalf(
    { applied: applied.date, current: current.date, suggestion: isDayMeant ? null : (suggestion?.date ?? null) },
    dateOverridden,
  );
  return {
    dateOverridden: date.isOverridden,
    timeOverridden: time.isOverridden,
    applyDate: date.apply,
    applyTime: time.apply,
    record: { date: date.record, time: time.record },
  };
};
