import type { DatePickerQuickPill } from '#/components/dates/pickers';

/** Quick choices for a payment date. There are no future days, because payments are recorded once they were made. */
export const PAID_DATE_PILLS: readonly DatePickerQuickPill[] = [
  { label: 'اليوم', value: (today) => today },
  { label: 'أمس', value: (today) => today.subtract({ days: 1 }) },
];
