import type { DatePickerQuickPill } from '../../../components/dates/pickers';

/** Days up to which one asks what lay in the wallets. */
export const AS_OF_PILLS: readonly DatePickerQuickPill[] = [
  { label: 'اليوم', value: (today) => today },
  { label: 'أمس', value: (today) => today.subtract({ days: 1 }) },
  { label: 'الأسبوع الماضي', value: (today) => today.subtract({ days: 7 }) },
  { label: 'بداية الشهر', value: (today) => today.with({ day: 1 }) },
  { label: 'بداية الشهر الماضي', value: (today) => today.with({ day: 1 }).subtract({ months: 1 }) },
];
