/*
 * Shows the pending times either as plain previews or, if the view supplies a component, as that
 * component in each piece. For the latter, the spans go through the same kind of layout as a
 * page's blocks, with the page's axis and lanes.
 */
import { useCalendarPendingTimes, useDayAxis, useFixedLanes } from '../calendarContext';
import { layOutPage } from '../layOutPage';
import type { BlockDrawing } from './blockDrawing';
import { PlacedPiece } from './PlacedPiece';
import { PreviewBlocks } from './PreviewBlocks';
import { useWeekViewProps } from './weekViewProps';

/** The empty time that was selected, until the user has chosen what to create there. */
export function PendingCreations({ drawing }: { drawing: BlockDrawing }) {
  const { pendingCreationComponent: Creation, onPendingCreationTimesChange } = useWeekViewProps();
  const spans = useCalendarPendingTimes();
  const page = { axis: useDayAxis(), spans, lanes: useFixedLanes() };
  if (!Creation) return <PreviewBlocks spans={spans} drawing={drawing} />;
  const layout = layOutPage({ page, heightOfOneMinute: drawing.minuteHeight });
  // One span can have pieces in several columns, so the key is made of column and start.
  // Cancelling any piece empties the whole list.
  return layout.flat().map((piece) => (
    <PlacedPiece key={`${piece.column} ${piece.from}`} {...piece} gutter={drawing.gutter}>
      <Creation
        timeSpan={piece.span}
        columnIndex={piece.column}
        onCreationCancel={() => onPendingCreationTimesChange?.([])}
      />
    </PlacedPiece>
  ));
}
