import type { FormApi } from 'final-form';
import { isoToPlainDateTime } from '../../../utils/plainDates';
import type { SuggestionMode } from '../scheduling/schedulingContext';

/** Writes into the form what was offered: on a date that is set only the time, and the other way round. */
export const chooseStart = (form: FormApi, start: number, mode: SuggestionMode) => {
  const chosen = isoToPlainDateTime(new Date(start).toISOString());
  form.batch(() => {
    if (mode !== 'times') form.change('starts_at_date', chosen?.toPlainDate());
    if (mode !== 'dates') form.change('starts_at_time', chosen?.toPlainTime());
  });
};
