import { type FormApi, getIn } from 'final-form';
import { hasLength, normalizeDaySegments, segmentsEqual } from '#/records/schedules/week/daySegments';
import { isWhole, type ScheduleSegment } from '#/records/schedules/week/scheduleWeek';

/** Sorts the periods of a day and merges those that touch. While one of them is invalid, nothing changes. */
export const tidyDay = (form: FormApi, dayPath: string) => {
  const name = `${dayPath}.segments`;
  const segments: readonly ScheduleSegment[] = getIn(form.getState().values, name) ?? [];
  if (!segments.every((segment) => isWhole(segment) && hasLength(segment))) return;
  const tidied = normalizeDaySegments(segments);
  if (!segmentsEqual(tidied, segments)) form.change(name, tidied);
};
