import type { FormApi } from 'final-form';
import type { AppointmentFormValues } from '../form/appointmentValues';
import type { SuggestionMode } from '../scheduling/schedulingContext';
import { type ChosenStart, startAt } from './startMemory';

const chosenStarts = new WeakMap<object, ChosenStart>();

/** The suggestion that was chosen last. The form's values don't tell it from the same start when it was typed. */
export const chosenStartIn = (form: FormApi<AppointmentFormValues>): ChosenStart | undefined => chosenStarts.get(form);

/** Writes a suggestion into the form: of one in mode `times` only the time, of one in mode `dates` only the date. */
export const chooseStart = (form: FormApi<AppointmentFormValues>, moment: number, mode: SuggestionMode) => {
  const start = startAt(moment);
  chosenStarts.set(form, { start, mode });
  form.batch(() => {
    if (mode !== 'times') form.change('starts_at_date', start.date);
    if (mode !== 'dates') form.change('starts_at_time', start.time);
  });
};
