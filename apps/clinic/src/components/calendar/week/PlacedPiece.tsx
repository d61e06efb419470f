/*
 * Lays content over a block's place for handles, veils and pending creations. Column, lane and
 * minutes become percentages, so it follows the grid's size without measuring.
 */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useDayAxis } from '../calendarContext';
import { dayPercent } from '../cells';
import { MINUTES_OF_DAY } from '../dayTime';
import type { PlacedBlock } from '../pageLayout';
import type { BlockDrawing } from './blockDrawing';

/**
 * Without `takesPresses`, presses go through to what lies below.
 */
type Props = Pick<PlacedBlock, 'column' | 'from' | 'to' | 'lane'> &
  Pick<BlockDrawing, 'gutter'> & { minHeight?: number; takesPresses?: boolean; children: ReactNode };

/** Places its children over a block, in front of all blocks. */
export const PlacedPiece = ({ column, from, to, lane, gutter, minHeight, takesPresses, children }: Props) => {
  const { numColumns } = useDayAxis();
  // Percentages of an absolute child include its parent's padding, so a middle box is needed to
  // keep the gutter out: a column of 140 with a gutter of 20 gives two lanes 60 each.
  return (
    <View
      pointerEvents={takesPresses ? 'box-none' : 'none'}
      className="absolute top-0 bottom-0"
      style={{ start: dayPercent(column, numColumns), width: dayPercent(1, numColumns), paddingEnd: gutter }}
    >
      <View pointerEvents="box-none" className="flex-1">
        <View
          pointerEvents="box-none"
          className="absolute p-px"
          style={{
            top: dayPercent(from, MINUTES_OF_DAY),
            height: dayPercent(to - from, MINUTES_OF_DAY),
            minHeight,
            start: dayPercent(lane.index, lane.count),
            width: dayPercent(1, lane.count),
          }}
        >
          {children}
        </View>
      </View>
    </View>
  );
};
