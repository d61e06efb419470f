import type { FormApi } from 'final-form';
import type { AppointmentFormValues } from '../form/appointmentValues';
import type { SuggestionMode } from '../scheduling/schedulingContext';
import { type ChosenStart, startAt } from './startMemory';

const chosenStarts = new WeakMap<object, ChosenStart>();

/** What was offered and taken last. The same start can also be typed, by somebody who looks for another. */
export const chosenStartIn = (form: FormApi<AppointmentFormValues>): ChosenStart | undefined => chosenStarts.get(form);

/** Writes into the form what was offered: on a date that is set only the time, and the other way round. */
export const chooseStart = (form: FormApi<AppointmentFormValues>, moment: number, mode: SuggestionMode) => {
  const start = startAt(moment);
  chosenStarts.set(form, { start, mode });
  form.batch(() => {
    if (mode !== 'times') form.change('starts_at_date', start.date);
    if (mode !== 'dates') form.change('starts_at_time', start.time);
  });
};
