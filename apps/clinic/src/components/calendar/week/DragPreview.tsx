import { useValue } from '@legendapp/state/react';
import { View } from 'react-native';
import { useCalendar$, useCalendarActiveTimes } from '../calendarContext';
import type { PageLayout } from '../pageLayout';
import type { BlockDrawing } from './blockDrawing';
import { PlacedPiece } from './PlacedPiece';
import { PreviewBlocks } from './PreviewBlocks';
import { presentPreview } from './presentPreview';

type Props = { layout: PageLayout; drawing: BlockDrawing };

/** The block that is moved or resized, where it would be; its old place lies under a veil, so that no day is drawn anew. */
export function DragPreview({ layout, drawing }: Props) {
  const calendar$ = useCalendar$();
  const moved = useValue(calendar$.moveTargetCell);
  const resized = useValue(calendar$.resizeTargetCell);
  const spans = useCalendarActiveTimes();
  const target = moved ?? resized;
  if (!target) return null;
  const sources = layout.flat().filter(({ span }) => span.id === target.id);
  return (
    <>
      {sources.map((source) => (
        <PlacedPiece key={source.column} {...source} gutter={drawing.gutter} minHeight={drawing.minHeight(source.span)}>
          <View className={`flex-1 ${resized ? 'bg-background-0/80' : 'bg-background-0/50'}`} />
        </PlacedPiece>
      ))}
      <PreviewBlocks
        spans={[presentPreview(target, spans)]}
        drawing={drawing}
        lane={resized ? sources[0]?.lane : undefined}
      />
    </>
  );
}
