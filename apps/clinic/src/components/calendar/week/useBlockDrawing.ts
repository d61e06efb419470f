import { useMemo } from 'react';
import { blockHorizontalGeometry } from '../lanes';
import type { WeekViewProps } from '../weekView.types';
import type { BlockDrawing } from './blockDrawing';

type Cell = { cellWidth: number; cellHeight: number };

const needsNoHeight = () => 0;

export const useBlockDrawing = (
  {
    concreteTimeComponent: Block,
    blockLabel: label,
    blockSteps: steps,
    laneRules,
    minutePrecision,
    page,
  }: WeekViewProps,
  { cellWidth, cellHeight }: Cell,
): BlockDrawing => {
  const minHeight = laneRules?.minHeight ?? needsNoHeight;
  const minuteHeight = cellHeight / minutePrecision;
  const { numColumns } = page.axis;
  const wholeDay = {
    cellWidth,
    numColumns,
    columnIndex: 0,
    laneIndex: 0,
    laneCount: 1,
    reservedCreateGutter: laneRules?.createGutter,
  };
  const gutter = cellWidth - blockHorizontalGeometry(wholeDay).width;
  return useMemo(
    () => ({ Block, label, steps, minHeight, minuteHeight, cellWidth, gutter }),
    [Block, label, steps, minHeight, minuteHeight, cellWidth, gutter],
  );
};
