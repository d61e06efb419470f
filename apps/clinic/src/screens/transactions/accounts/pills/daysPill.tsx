/*
 * Builds the pill that narrows a list by days, translating between the `Date` bounds its caller
 * keeps and the plain dates its picker gives. It uses no hooks itself, so it may be called
 * anywhere in a render.
 */
import type { DateRangePreset } from '#/components/dates/dateRange';
import { DateRangeQuickFilterPill } from '#/components/pills/DateRangeQuickFilterPill';
import type { DayRange } from '#/utils/dayRange';
import { plainDateToDate, rangeOf } from '#/utils/plainDates';
import type { AccountPill } from './AccountPills';

type Days = DayRange & {
  /** The tab's name, as "lab-transactions". */
  name: string;
  label: string;
  presets?: readonly DateRangePreset[];
  onChange: (range: DayRange) => void;
};

export const daysPill = ({ name, label, presets, from, to, onChange }: Days): AccountPill => ({
  kind: 'custom',
  key: 'dates',
  isActive: Boolean(from || to),
  // A cleared picker passes its empty value on as both bounds, which lifts the filter.
  render: (look) => (
    <DateRangeQuickFilterPill
      {...look}
      label={label}
      presets={presets}
      value={rangeOf(from, to)}
      onChange={(days) =>
        onChange({ from: days && plainDateToDate(days.start), to: days && plainDateToDate(days.end) })
      }
      testID={`${name}-dates`}
    />
  ),
});
