/*
 * Places one block vertically in its lane and passes `Block` what it needs to draw itself. Top and
 * height are shares of a whole day, so a block from 540 to 600 starts at 37.5% and takes about
 * 4.2%. `BlockButton` comes after `Block` and therefore lies over it.
 */
import { type ComponentType, memo } from 'react';
import { PlainView } from '#/components/plain/PlainView';
import { dayPercent } from '../cells';
import { type DayTimeSpan, MINUTES_OF_DAY } from '../dayTime';
import { BlockButton } from '../interaction/BlockButton';
import type { ConcreteTimeProps, FreePart } from '../weekView.types';

type Props = Partial<FreePart> & {
  span: DayTimeSpan;
  column: number;
  from: number;
  to: number;
  laneIndex: number;
  laneCount: number;
  /**
   * In points. It wins over the percentage height when a short block would get too low.
   */
  minHeight: number;
  /**
   * This size, `drawnWidth`, `isCovered` and the free part reach `Block` through `drawn`.
   */
  drawnHeight: number;
  drawnWidth: number;
  isCovered: boolean;
  label: string;
  Block: ComponentType<ConcreteTimeProps>;
};

/** The place of one block in its lane, in per cent of the day, so that zooming doesn't render it again. */
export const BlockSlot = memo(
  ({ span, column, from, to, laneIndex, laneCount, minHeight, label, Block, ...drawn }: Props) => (
    <PlainView
      className="absolute start-0 end-0 p-px"
      style={{ top: dayPercent(from, MINUTES_OF_DAY), height: dayPercent(to - from, MINUTES_OF_DAY), minHeight }}
    >
      <Block
        timeSpan={span}
        columnIndex={column}
        indexOfTimeInOverlappingBlocks={laneIndex}
        numOfOverlappingBlocks={laneCount}
        {...drawn}
      />
      <BlockButton id={span.id} column={column} label={label} />
    </PlainView>
  ),
);
