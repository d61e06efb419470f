/*
 * Joins a date range picker to the pill that opens it and names the chosen range. The value stays
 * with the caller: the picker reports changes through `onChange`, and the pill's words are worked
 * out from `value` and today's date. With hover enabled, one hook supplies both the open state of
 * the picker and the handlers of the view around it.
 */
import { View } from 'react-native';
import type { ButtonSize } from '../Button';
import {
  type DateRangePreset,
  DEFAULT_DATE_RANGE_PRESETS,
  findMatchingPreset,
  type PlainDateRange,
} from '../dates/dateRange';
import { PlainDateRangePicker } from '../dates/PlainDateRangePicker';
import { useToday } from '../dates/useToday';
import { CalendarRangeIcon } from '../icons';
import { useHoverOpen } from '../layers/useHoverOpen';
import { QuickFilterTrigger } from './QuickFilterTrigger';

type Props = {
  value: PlainDateRange | null;
  onChange: (range: PlainDateRange | null) => void;
  size?: ButtonSize;
  label?: string;
  presets?: readonly DateRangePreset[];
  openOnHover?: boolean;
  isDisabled?: boolean;
  testID?: string;
};

/** A pill that filters by the days between two dates. */
export function DateRangeQuickFilterPill({
  value,
  onChange,
  size,
  label = 'التاريخ',
  presets = DEFAULT_DATE_RANGE_PRESETS,
  openOnHover = false,
  isDisabled = false,
  testID,
}: Props) {
  const today = useToday();
  const hover = useHoverOpen({ isEnabled: openOnHover, isDisabled });
  const picker = (
    <PlainDateRangePicker
      {...hover?.openState}
      isModal={!hover}
      {...{ value, onChange, presets, testID }}
      renderTrigger={({ formattedValue, triggerProps }) => {
        // A preset's name comes before the formatted dates: during December 2026, the 1st to the
        // 31st reads as this month. If there is neither a preset nor a formatted value, the pill
        // falls back to `label`.
        const chosen = findMatchingPreset(value, today, presets)?.label(today) ?? formattedValue;
        return (
          <QuickFilterTrigger
            {...triggerProps}
            icon={CalendarRangeIcon}
            text={chosen ?? label}
            label={chosen === null ? label : `${label}: ${chosen}`}
            isActive={value !== null}
            isDisabled={isDisabled}
            size={size}
            testID={testID}
          />
        );
      }}
    />
  );
  return hover ? <View {...hover.hoverProps}>{picker}</View> : picker;
}
