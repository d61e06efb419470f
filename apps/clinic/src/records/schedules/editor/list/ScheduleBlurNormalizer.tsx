import { useEffect, useRef } from 'react';
import { useForm, useFormState } from 'react-final-form';
import { useDebouncedValue } from '../../../../library/lists/paging/useDebouncedValue';
import { hasLength, normalizeDaySegments, segmentsEqual } from '../../week/daySegments';
import { type DaySchedule, isWhole, subjectPrefix } from '../../week/scheduleWeek';
import { dayPath } from './dayPath';

/** Between two fields of a day none has the focus, and what is being pressed must not move away. */
const LEAVING_MS = 400;

const dayOfField = (name: string | undefined, subjectIndex: number) => {
  const start = `${subjectPrefix(subjectIndex)}.days[`;
  return name?.startsWith(start) ? Number.parseInt(name.slice(start.length), 10) : null;
};

/** Puts the periods of a day in order and joins those that touch, once the day has been left. */
export function ScheduleBlurNormalizer({ subjectIndex }: { subjectIndex: number }) {
  const form = useForm();
  const { active } = useFormState({ subscription: { active: true } });
  const day = useDebouncedValue(dayOfField(active, subjectIndex), LEAVING_MS);
  const former = useRef(day);
  useEffect(() => {
    const left = former.current;
    former.current = day;
    if (left === null || left === day) return;
    const name = `${dayPath(subjectIndex, left)}.segments`;
    const segments = (form.getState().values.subjects[subjectIndex]?.days[left] as DaySchedule | undefined)?.segments;
    if (!segments?.every((segment) => isWhole(segment) && hasLength(segment))) return;
    const tidied = normalizeDaySegments(segments);
    if (!segmentsEqual(tidied, segments)) form.change(name, tidied);
  }, [form, day, subjectIndex]);
  return null;
}
