/*
 * Draws the grid's background by asking `ruleStyleForRow` about each row of the whole day and
 * passing the rows on in two groups, dashed and solid. It takes no props, so it renders again
 * through the grid values and context it reads, not with its parent.
 */
import { useValue } from '@legendapp/state/react';
import { memo } from 'react';
import { View } from 'react-native';
import { useGrid$ } from '../calendarContext';
import { DayLines } from './DayLines';
import { LinesAcross } from './LinesAcross';
import { ruleStyleForRow } from './ruleStyleForRow';

/** The lines at the hours and half hours, and between the days. */
export const GridRules = memo(() => {
  const grid$ = useGrid$();
  const numRows = useValue(grid$.numRows);
  // 96 rows of 20 points make an hour 80 points high.
  const hourHeight = (useValue(grid$.cellHeight) * numRows) / 24;
  const rowsWith = (rule: 'solid' | 'dashed') =>
    Array.from({ length: numRows }, (_, row) => row).filter(
      (row) => ruleStyleForRow(row, numRows, hourHeight) === rule,
    );
  return (
    <View aria-hidden pointerEvents="none" className="absolute inset-0 overflow-hidden web:overflow-clip">
      <LinesAcross places={rowsWith('dashed')} whole={numRows} className="border-dashed border-outline-200" />
      <LinesAcross places={rowsWith('solid')} whole={numRows} className="border-outline-300" />
      <DayLines />
    </View>
  );
});
