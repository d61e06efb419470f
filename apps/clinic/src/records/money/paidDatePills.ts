import type { DatePickerQuickPill } from '#/components/dates/pickers';

/** No days to come: money is recorded once it has been paid. */
export const PAID_DATE_PILLS: readonly DatePickerQuickPill[] = [
  { label: 'اليوم', value: (today) => today },
  { label: 'أمس', value: (today) => today.subtract({ days: 1 }) },
];
