import { useEffectEvent, useLayoutEffect } from 'react';
import { useForm } from 'react-final-form';
import type { ScheduleSubject } from '../../week/scheduleWeek';

const ignore = () => {};

/** Shows hours that keep the form from being saved, when it is to be saved and the shown ones are in order. */
export const useLeadToFaults = (shown: string | null, onSelect: ((memberId: string | null) => void) | undefined) => {
  const form = useForm();
  const lead = useEffectEvent(() => {
    const { errors, values } = form.getState();
    const faulty = (values.subjects as ScheduleSubject[]).filter((_, index) => errors?.subjects?.[index]);
    const [first] = faulty;
    if (first && !faulty.some(({ memberId }) => memberId === shown)) onSelect?.(first.memberId);
  });
  // Only fields are told that somebody tries to save, and this one holds nothing.
  useLayoutEffect(() => form.registerField('attemptToSave', ignore, {}, { beforeSubmit: () => void lead() }), [form]);
};
