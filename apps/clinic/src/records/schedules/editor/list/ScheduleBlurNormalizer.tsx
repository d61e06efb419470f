import { useEffect, useRef } from 'react';
import { useForm, useFormState } from 'react-final-form';
import { useDebouncedValue } from '../../../../library/lists/paging/useDebouncedValue';
import { subjectPrefix } from '../../week/scheduleWeek';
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
  const day = useDebouncedValue(dayOfField(active, subjectIndex), PRESS_MS);
  const former = useRef<string>(undefined);
  useEffect(() => {
    if (!day) return;
    if (former.current && former.current !== day) tidyDay(form, former.current);
    former.current = day;
  }, [form, day]);
  return null;
}
