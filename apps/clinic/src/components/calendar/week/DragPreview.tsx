import { useValue } from '@legendapp/state/react';
import { memo, useDeferredValue } from 'react';
import { View } from 'react-native';
import { useCalendar$, useCalendarActiveTimes } from '../calendarContext';
import type { MoveTarget, ResizeTarget } from '../cells';
import { beginAt, type DayTimeSpan } from '../dayTime';
import type { PageLayout } from '../pageLayout';
import type { BlockDrawing } from './blockDrawing';
import { PlacedPiece } from './PlacedPiece';
import { PreviewBlocks } from './PreviewBlocks';

type Props = { layout: PageLayout; drawing: BlockDrawing };

/** A preview of the block that is being moved or resized. */
export function DragPreview(props: Props) {
  const { moveTargetCell, resizeTargetCell } = useCalendar$();
  const moved = useValue(moveTargetCell);
  const resized = useValue(resizeTargetCell);
  const target = moved ?? resized;
  // Kept until the dropped block is rendered at its new place: otherwise it would be seen at the old one for a moment.
  const latest = useDeferredValue(target);
  const shown = target ?? latest;
  return shown && <Dragged {...props} target={shown} />;
}

type DraggedProps = Props & { target: MoveTarget | ResizeTarget };

/** The span after a drop at this moment, also if somebody else has changed the item's length since the drag began. */
const presentPreview = (target: MoveTarget | ResizeTarget, spans: readonly DayTimeSpan[]): DayTimeSpan => {
  const present = spans.find(({ id }) => id === target.id);
  if (!present || present === target.span) return target.preview;
  const { start, end } = target.preview;
  if (!('edge' in target)) return beginAt(present, start);
  return target.edge === 'start' ? { ...present, start } : { ...present, end };
};

/** The preview, and a veil over the block's old place: fading the block itself would render its day again. */
const Dragged = memo(({ target, layout, drawing }: DraggedProps) => {
  const spans = useCalendarActiveTimes();
  const isResized = 'edge' in target;
  const sources = layout.flat().filter(({ span }) => span.id === target.id);
  return (
    <>
      {sources.map((source) => (
        <PlacedPiece key={source.column} {...source} gutter={drawing.gutter} minHeight={drawing.minHeight(source.span)}>
          <View className={`flex-1 ${isResized ? 'bg-background-0/80' : 'bg-background-0/50'}`} />
        </PlacedPiece>
      ))}
      <PreviewBlocks
        spans={[presentPreview(target, spans)]}
        drawing={drawing}
        lane={isResized ? sources[0]?.lane : undefined}
      />
    </>
  );
});
