import { useEffect, useRef } from 'react';
import { useForm, useFormState } from 'react-final-form';
import { subjectPrefix } from '#/records/schedules/week/scheduleWeek';
import { PRESS_MS } from './pressTime';
import { tidyDay } from './tidyDay';

const dayOfField = (name = '', subjectIndex: number) => {
  const week = `${subjectPrefix(subjectIndex)}.days[`;
  return name.startsWith(week) ? name.slice(0, name.indexOf(']', week.length) + 1) : undefined;
};

/**
 * Tidies a day's periods once a field of another day gets the focus. It is not enough that the fields lose it: the time
 * picker takes the focus, too.
 */
export function ScheduleBlurNormalizer({ subjectIndex }: { subjectIndex: number }) {
  const form = useForm();
  const { active } = useFormState({ subscription: { active: true } });
  const day = dayOfField(active, subjectIndex);
  const dayInUse = useRef<string>(undefined);
  useEffect(() => {
    if (!day) return;
    const left = dayInUse.current;
    dayInUse.current = day;
    if (left && left !== day) setTimeout(() => dayInUse.current !== left && tidyDay(form, left), PRESS_MS);
  }, [form, day]);
  return null;
}
