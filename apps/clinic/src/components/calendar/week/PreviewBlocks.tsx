/*
 * Lays out unsaved spans on the page's day axis and fixed lanes, then draws one placed block for
 * each piece of the resulting layout. Only the given spans go into that layout, so unless the
 * caller sets a lane, the previews share the width with each other and not with stored blocks.
 */
import { View } from 'react-native';
import { useDayAxis, useFixedLanes } from '../calendarContext';
import type { DayTimeSpan } from '../dayTime';
import { layOutPage } from '../layOutPage';
import type { Lane } from '../pageLayout';
import type { BlockDrawing } from './blockDrawing';
import { PlacedPiece } from './PlacedPiece';

type Props = { spans: readonly DayTimeSpan[]; drawing: BlockDrawing; lane?: Lane };

/** Previews of spans that aren't stored yet, in each day that they would touch. */
export function PreviewBlocks({ spans, drawing: { Block, minHeight, minuteHeight, cellWidth, gutter }, lane }: Props) {
  const page = { axis: useDayAxis(), spans, lanes: useFixedLanes() };
  const layout = layOutPage({ page, heightOfOneMinute: minuteHeight });
  return layout.flat().map((piece) => {
    const { span, column, from, to } = piece;
    // A lane from the caller overrides the computed one for all pieces. Position, index, count and
    // width must all come from `place`, or the block would be told another size than it gets.
    const place = lane ?? piece.lane;
    // The block is told its size in points: in a cell 210 wide with a gutter of 10, two lanes
    // leave 100 each, and 15 minutes at 1 point a minute count as 30 where that is the minimum.
    return (
      <PlacedPiece key={`${column} ${from}`} {...piece} lane={place} gutter={gutter} minHeight={minHeight(span)}>
        <View className="flex-1 rounded-sm shadow-md">
          <Block
            isPreview
            timeSpan={span}
            columnIndex={column}
            indexOfTimeInOverlappingBlocks={place.index}
            numOfOverlappingBlocks={place.count}
            drawnHeight={Math.max(minHeight(span), (to - from) * minuteHeight)}
            drawnWidth={(cellWidth - gutter) / place.count}
          />
        </View>
      </PlacedPiece>
    );
  });
}
