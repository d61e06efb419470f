import type { DatePickerQuickPill } from '#/components/dates/pickers';

/** Money that is written down has come already. */
export const PAID_DATE_PILLS: readonly DatePickerQuickPill[] = [
  { label: 'اليوم', value: (today) => today },
  { label: 'أمس', value: (today) => today.subtract({ days: 1 }) },
];
