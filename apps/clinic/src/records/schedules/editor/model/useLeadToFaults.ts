import { useEffectEvent, useLayoutEffect } from 'react';
import { useForm } from 'react-final-form';
import type { ScheduleSubject } from '#/records/schedules/week/scheduleWeek';

const ignore = () => {};

/** When invalid hours keep the form from being saved, reports whose they are; the shown subject comes first. */
export const useLeadToFaults = (shown: string | null, onFault: (memberId: string | null) => void) => {
  const form = useForm();
  const lead = useEffectEvent(() => {
    const { errors, values } = form.getState();
    const faulty = (values.subjects as ScheduleSubject[]).filter((_, index) => errors?.subjects?.[index]);
    const next = faulty.find(({ memberId }) => memberId === shown) ?? faulty[0];
    if (next) onFault(next.memberId);
  });
  // Only fields are notified of an attempt to save. This field has no value, and exists only for that.
  useLayoutEffect(() => form.registerField('attemptToSave', ignore, {}, { beforeSubmit: () => void lead() }), [form]);
};
