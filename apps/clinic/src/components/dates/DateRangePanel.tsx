/*
 * Offers preset ranges as pills above a calendar in which a range is built by taps. Two states
 * meet here: `value`, which the parent owns, and a local `draft`, which holds a range that may
 * still lack its end. A preset, or the tap that completes a draft, goes through `finish`; any
 * other tap changes the draft alone, so the parent keeps its former value meanwhile.
 */
import { useState } from 'react';
import { View } from 'react-native';
import type { Weekday } from '#/library/locale/getWeekStartsOn';
import { SingleQuickActionPills } from '../pills/QuickActionPills';
import { CalendarPanel } from './CalendarPanel';
import {
  type DateRangePreset,
  draftFromRange,
  EMPTY_RANGE_DRAFT,
  findMatchingPreset,
  type PlainDateRange,
  tapRangeDay,
} from './dateRange';
import { useToday } from './useToday';

type Props = {
  value: PlainDateRange | null;
  onChange: (range: PlainDateRange | null) => void;
  presets: readonly DateRangePreset[];
  weekStartsOn?: Weekday;
  /** Called once a whole range is chosen. */
  onComplete: () => void;
};

/** The usual ranges, and a calendar in which people tap the first and the last day of any other. */
export default function DateRangePanel({ value, onChange, presets, weekStartsOn, onComplete }: Props) {
  const today = useToday();
  const [draft, setDraft] = useState(() => draftFromRange(value));
  // Reports the range before it signals completion, so the parent has the value when it closes the
  // panel.
  const finish = (range: PlainDateRange) => {
    onChange(range);
    onComplete();
  };
  return (
    <View className="gap-2">
      <SingleQuickActionPills
        ground="from-surface"
        accessibilityLabel="مدد معتادة"
        size="xs"
        selectedValue={findMatchingPreset(value, today, presets)?.label(today)}
        onSelectionChange={(label) => {
          // Pills are known by their labels alone, so two presets with the same label for `today`
          // would both lead to the first.
          const preset = presets.find((candidate) => candidate.label(today) === label);
          if (preset) finish(preset.range(today));
          else {
            // No preset matches once a pill is deselected: draft and value are emptied, and the
            // panel is not completed, so tapping can go on.
            setDraft(EMPTY_RANGE_DRAFT);
            onChange(null);
          }
        }}
        pills={presets.map((preset) => ({ value: preset.label(today), label: preset.label(today) }))}
      />
      <CalendarPanel
        value={null}
        rangeDraft={draft}
        weekStartsOn={weekStartsOn}
        onChange={(day) => {
          const { draft: next, completed } = tapRangeDay(draft, day);
          setDraft(next);
          if (completed) finish(completed);
        }}
      />
    </View>
  );
}
