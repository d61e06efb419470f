/*
 * Puts handles over the block that `chosenBlock` in the calendar state marks. The mark is looked
 * up in the layout of the shown page, and the piece found there gives place and size. Steps taken
 * on a handle go to the grid's listener together with the mark. During a drag the handles stay
 * mounted but can't be seen.
 */
import { useValue } from '@legendapp/state/react';
import { View } from 'react-native';
import { BlockHandles } from '../affordances/BlockHandles';
import type { BlockHandle } from '../affordances/handlePlaces';
import { useCalendar$, useDayAxis } from '../calendarContext';
import { resolveSpanDates } from '../dayAxis';
import type { GridListener } from '../interaction/gridInput.types';
import { findBlock } from '../interaction/gridPlaces';
import type { PageLayout } from '../pageLayout';
import type { BlockDrawing } from './blockDrawing';
import { PlacedPiece } from './PlacedPiece';
import { useWeekViewProps } from './weekViewProps';

type Props = { layout: PageLayout; drawing: BlockDrawing; listener: GridListener };

/** The handles of the block that the mouse or the keyboard has reached, or on which a finger has rested. */
export function ChosenBlock({ layout, drawing: { cellWidth, gutter, minuteHeight, minHeight }, listener }: Props) {
  const { blockRules, blockActions } = useWeekViewProps();
  const calendar$ = useCalendar$();
  const axis = useDayAxis();
  const mark = useValue(calendar$.chosenBlock);
  // Reduced to a boolean inside the selector, so this renders when a drag begins or ends, not at
  // each cell that it passes.
  const isDragged = useValue(() => Boolean(calendar$.moveTargetCell.get() ?? calendar$.resizeTargetCell.get()));
  const block = findBlock(layout, mark);
  // A mark can outlive its block, or belong to one that this layout doesn't hold. The hooks must
  // stay above this return.
  if (!mark || !block) return null;

  const { span, from, to, lane, startsHere, endsHere } = block;
  // Without rules, or where a rule leaves a key out, the block can be moved and resized.
  const { isMovable = true, isResizable = true } = blockRules?.(span) ?? {};
  // A piece that continues a span from another day has no real start to pull, and likewise for the
  // end.
  const canPull = { move: isMovable, start: isResizable && startsHere, end: isResizable && endsHere };
  return (
    <PlacedPiece {...block} gutter={gutter} minHeight={minHeight(span)} takesPresses>
      {/* Hidden during a drag, not unmounted: a gesture ends when its element goes. */}
      <View pointerEvents="box-none" className={`absolute inset-0 ${isDragged ? 'opacity-0' : ''}`}>
        {mark.isByFinger && (
          <View pointerEvents="none" className="absolute inset-px rounded-sm outline-2 outline-primary-600" />
        )}
        <BlockHandles
          {...resolveSpanDates(axis, span)}
          width={(cellWidth - gutter) / lane.count}
          height={Math.max(minHeight(span), (to - from) * minuteHeight)}
          variant={mark.isByFinger ? 'touch' : 'desktop'}
          handles={(['move', 'start', 'end'] satisfies BlockHandle[]).filter((handle) => canPull[handle])}
          onStep={(handle, step) => listener.step(mark, handle, step)}
          actions={blockActions?.(span)}
        />
      </View>
    </PlacedPiece>
  );
}
