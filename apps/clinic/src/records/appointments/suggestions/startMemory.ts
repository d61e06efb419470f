import { isSameContent } from '#/utils/isSameContent';
import { isoToPlainDateTime, type PlainDate, type PlainTime, Temporal } from '#/utils/plainDates';
import type { AppointmentFormValues } from '../form/appointmentValues';
import type { SplitStart } from '../scheduling/autoSuggest';
import type { SuggestionMode } from '../scheduling/schedulingContext';

export type Start = SplitStart<PlainDate, PlainTime>;

/** What was taken from a list of such starts. */
export type ChosenStart = { start: Start; mode: SuggestionMode };

/** Who has set the start that stands in the form. */
export type StartMemory = {
  current: Start;
  /** What stood there without the user: what the form was opened with, or what was suggested. */
  applied: Start;
  /** Whether the user has set the date, and the time: what is suggested keeps to that. */
  isDateSet: boolean;
  isTimeSet: boolean;
  /** One of the suggestions was chosen: no other may take its place. */
  isChosen: boolean;
};

/** A field holds what was typed for as long as it can't be read. */
export const startIn = ({ starts_at_date, starts_at_time }: AppointmentFormValues = {}): Start => ({
  date: starts_at_date instanceof Temporal.PlainDate ? starts_at_date : null,
  time: starts_at_time instanceof Temporal.PlainTime ? starts_at_time : null,
});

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

/** What is known after the start in the form has changed. */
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
