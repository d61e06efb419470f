/*
 * Gathers what is needed to draw a calendar's blocks into one object that keeps its identity until
 * one of its values changes.
 */
import { useMemo } from 'react';
import type { WeekViewProps } from '../weekView.types';
import type { BlockDrawing } from './blockDrawing';

type Cell = { cellWidth: number; cellHeight: number; gutter: number };

/**
 * Defined outside the hook, as a new function at each render would defeat the memo.
 */
const needsNoHeight = () => 0;

export const useBlockDrawing = (
  { concreteTimeComponent: Block, blockLabel: label, blockSteps: steps, laneRules, minutePrecision }: WeekViewProps,
  { cellWidth, cellHeight, gutter }: Cell,
): BlockDrawing => {
  const minHeight = laneRules?.minHeight ?? needsNoHeight;
  // Rows of 20 points for 15 minutes give 4/3 points a minute.
  const minuteHeight = cellHeight / minutePrecision;
  return useMemo(
    () => ({ Block, label, steps, minHeight, minuteHeight, cellWidth, gutter }),
    [Block, label, steps, minHeight, minuteHeight, cellWidth, gutter],
  );
};
