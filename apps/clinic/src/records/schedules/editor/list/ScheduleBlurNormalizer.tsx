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
 * Tidies a day once somebody writes in another one. That no field has the focus says nothing: the clock on which a
 * time is chosen takes it too.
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
