/*
 * Offers the parts of the day as pills of which at most one is selected, and passes the choice to
 * `onChange` or, by default, straight into `period$`.
 */
import type { Observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import { SingleQuickActionPills } from '#/components/pills/QuickActionPills';
import { DAY_PERIODS } from '../scheduling/dayPeriods';
import type { DayPeriod } from '../scheduling/schedulingConfig';

/** No clinic offers appointments then. */
const NEVER_OFFERED: readonly DayPeriod[] = ['dawn', 'night'];
/**
 * Filtered once when the module loads; only `disabled` is added on rendering.
 */
const pills = DAY_PERIODS.filter(({ key }) => !NEVER_OFFERED.includes(key)).map(({ key, label }) => ({
  value: key,
  label,
}));

type Props = {
  label: string;
  /**
   * Null means no preference. The selected pill is read from here even when `onChange` is given,
   * so that handler has to update it for the choice to show.
   */
  period$: Observable<DayPeriod | null>;
  disabled?: boolean;
  /** Takes the choice, in place of `period$`. */
  onChange?: (period: DayPeriod | null) => void;
  testID?: string;
};

/** The part of the day that somebody prefers, if any. */
export const DayPeriodPills = ({
  label,
  period$,
  disabled = false,
  onChange = (period) => period$.set(period),
  testID,
}: Props) => (
  <SingleQuickActionPills
    ground="from-surface"
    size="xs"
    accessibilityLabel={label}
    testID={testID}
    pills={pills.map((pill) => ({ ...pill, disabled }))}
    selectedValue={useValue(period$) ?? undefined}
    onSelectionChange={(period) => onChange((period as DayPeriod | undefined) ?? null)}
  />
);
