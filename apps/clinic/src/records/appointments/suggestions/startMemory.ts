import { isSameContent } from '#/utils/isSameContent';
import { isoToPlainDateTime, type PlainDate, type PlainTime, Temporal } from '#/utils/plainDates';
import type { AppointmentFormValues } from '../form/appointmentValues';
import type { SplitStart } from '../scheduling/autoSuggest';
import type { SuggestionMode } from '../scheduling/schedulingContext';

export type Start = SplitStart<PlainDate, PlainTime>;

/** A start that was chosen from a list of suggestions, and the mode of that list. */
export type ChosenStart = { start: Start; mode: SuggestionMode };

/** Tells whether the start in the form was set by the user or by a suggestion. */
type StartMemory = {
  current: Start;
  /** The last start that was not set by the user: the form was opened with it, or it was suggested. */
  applied: Start;
  /** Whether the user has set the date, or the time. Suggestions keep to what is set. */
  isDateSet: boolean;
  isTimeSet: boolean;
  /** One of the suggestions was chosen: no other may take its place. */
  isChosen: boolean;
};

/** The start in the form. While the typed text is no valid date or time, a field holds that text, which is left out. */
export const startIn = ({ starts_at_date, starts_at_time }: AppointmentFormValues = {}): Start => ({
  date: starts_at_date instanceof Temporal.PlainDate ? starts_at_date : null,
  time: starts_at_time instanceof Temporal.PlainTime ? starts_at_time : null,
});

/** Whether a date or time is being typed, as "2" of "20/3" is no date yet. */
export const isStartUnfinished = (values: AppointmentFormValues): boolean => {
  const { date, time } = startIn(values);
  return Boolean((values.starts_at_date && !date) || (values.starts_at_time && !time));
};

export const startAt = (moment: number): Start => {
  const start = isoToPlainDateTime(new Date(moment).toISOString());
  return { date: start?.toPlainDate() ?? null, time: start?.toPlainTime() ?? null };
};

export const openedWith = (start: Start): StartMemory => ({
  current: start,
  applied: start,
  isDateSet: false,
  isTimeSet: false,
  isChosen: false,
});

/** The new memory after the start in the form has changed. */
export const followStart = (
  known: StartMemory,
  current: Start,
  { opened, chosen }: { opened: Start; chosen: ChosenStart | undefined },
): StartMemory => {
  if (isSameContent(current, known.current)) return known;
  if (isSameContent(current, opened)) return openedWith(opened);
  if (chosen && isSameContent(chosen.start, current)) {
    const { mode } = chosen;
    return { current, applied: current, isDateSet: mode === 'times', isTimeSet: mode === 'dates', isChosen: true };
  }
  const { applied } = known;
  return {
    ...known,
    current,
    isDateSet: known.isDateSet || !isSameContent(current.date, applied.date),
    isTimeSet: known.isTimeSet || !isSameContent(current.time, applied.time),
  };
};
