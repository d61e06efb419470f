import { useValue } from '@legendapp/state/react';
import { View } from 'react-native';
import { useGrid$ } from '../calendarContext';
import { dayPercent } from '../cells';
import { DayLines } from './DayLines';
import { ruleStyleForRow } from './ruleStyleForRow';

type Rule = 'solid' | 'dashed';
const looks: Record<Rule, string> = {
  solid: 'border-outline-300',
  dashed: 'border-dashed border-outline-200',
};

/**
 * The lines at the hours and half hours, and between the days. Each box draws two lines, as its upper and its lower
 * border: an iPhone draws dashes only where all four borders have them. Those at the sides are cut off.
 */
export function GridRules() {
  const grid$ = useGrid$();
  const numRows = useValue(grid$.numRows);
  const hourHeight = (useValue(grid$.cellHeight) * numRows) / 24;
  const boxes = (rule: Rule) =>
    Array.from({ length: numRows }, (_, row) => row)
      .filter((row) => ruleStyleForRow(row, numRows, hourHeight) === rule)
      .flatMap((row, index, rows) => (index % 2 ? [] : [{ rule, top: row, bottom: rows[index + 1] ?? numRows }]));
  return (
    <View aria-hidden pointerEvents="none" className="absolute inset-0 overflow-hidden">
      {[...boxes('dashed'), ...boxes('solid')].map(({ rule, top, bottom }) => (
        <View
          key={`${rule}${top}`}
          className={`absolute -start-px -end-px -mb-px border ${looks[rule]}`}
          style={{ top: dayPercent(top, numRows), bottom: dayPercent(numRows - bottom, numRows) }}
        />
      ))}
      <DayLines />
    </View>
  );
}
