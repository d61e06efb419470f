import { useEffectEvent, useLayoutEffect } from 'react';
import { useForm } from 'react-final-form';
import type { ScheduleSubject } from '#/records/schedules/week/scheduleWeek';

const ignore = () => {};

/** Says whose hours keep the form from being saved when somebody tries to; those in sight come before all others. */
export const useLeadToFaults = (shown: string | null, onFault: (memberId: string | null) => void) => {
  const form = useForm();
  const lead = useEffectEvent(() => {
    const { errors, values } = form.getState();
    const faulty = (values.subjects as ScheduleSubject[]).filter((_, index) => errors?.subjects?.[index]);
    const next = faulty.find(({ memberId }) => memberId === shown) ?? faulty[0];
    if (next) onFault(next.memberId);
  });
  // Only fields are told that somebody tries to save, and this one holds nothing.
  useLayoutEffect(() => form.registerField('attemptToSave', ignore, {}, { beforeSubmit: () => void lead() }), [form]);
};
