import { type ComponentType, useMemo } from 'react';
import type { DayTimeSpan } from '../dayTime';
import type { ConcreteTimeProps, WeekViewProps } from '../weekView.types';

/** How the blocks of one calendar are drawn. */
export type BlockDrawing = {
  Block: ComponentType<ConcreteTimeProps>;
  label: (span: DayTimeSpan, day: Date) => string;
  minHeight: (span: DayTimeSpan) => number;
  minuteHeight: number;
  /** The width of a day, with the `gutter` that stays free at its end. */
  cellWidth: number;
  gutter: number;
  steps: WeekViewProps['blockSteps'];
  visibleTimeRange: WeekViewProps['visibleTimeRange'];
};

/** Rounds a size down to the given steps, so that a block is rendered again only when it has room to show more. */
export const steppedSize = (size: number, steps: readonly number[] | undefined) =>
  steps ? (steps.findLast((step) => step <= size) ?? 0) : size;

type Cell = { cellWidth: number; cellHeight: number; gutter: number };

const needsNoHeight = () => 0;

export const useBlockDrawing = (props: WeekViewProps, { cellWidth, cellHeight, gutter }: Cell): BlockDrawing => {
  const { concreteTimeComponent: Block, blockLabel: label, blockSteps: steps, laneRules, minutePrecision } = props;
  const { visibleTimeRange } = props;
  const minHeight = laneRules?.minHeight ?? needsNoHeight;
  const minuteHeight = cellHeight / minutePrecision;
  return useMemo(
    () => ({ Block, label, steps, minHeight, minuteHeight, cellWidth, gutter, visibleTimeRange }),
    [Block, label, steps, minHeight, minuteHeight, cellWidth, gutter, visibleTimeRange],
  );
};
