/*
 * Passes each new state of the shown week to a history, and writes the week that undo or redo
 * returns back into the form.
 */
import { useEffect, useState, useSyncExternalStore } from 'react';
import { useForm } from 'react-final-form';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { type ScheduleSubject, subjectPrefix } from '#/records/schedules/week/scheduleWeek';
import { ScheduleHistory } from './ScheduleHistory';

/** Undo and redo for the week at this place of the form. The history ends when another week is shown. */
export const useScheduleHistory = (subjectIndex: number) => {
  const form = useForm();
  const subject = useFormValue<ScheduleSubject[]>('subjects')?.[subjectIndex];
  const [history] = useState(() => new ScheduleHistory());
  const { canUndo, canRedo } = useSyncExternalStore(history.subscribe, history.getState, history.getState);

  useEffect(() => {
    // The focused field goes along, so that a time being typed can be kept as one step.
    if (subject) history.see(subject, form.getState().active);
  }, [history, form, subject]);
  useEffect(() => history.stop, [history]);

  const show = (step: ScheduleSubject | undefined) => {
    // Nothing is returned when there is no step to go to, and the form then stays as it is.
    if (step) form.change(subjectPrefix(subjectIndex), step);
  };
  return { canUndo, canRedo, undo: () => show(history.undo()), redo: () => show(history.redo()) };
};
