import { useValue } from '@legendapp/state/react';
import { useCalendar$ } from '../calendarContext';
import { blocksToSpans, combineContinuousBlocks } from '../cells';
import type { BlockDrawing } from './blockDrawing';
import { PreviewBlocks } from './PreviewBlocks';

/** The empty time that is being selected. */
export function SelectionPreview({ drawing }: { drawing: BlockDrawing }) {
  const calendar$ = useCalendar$();
  const cells = useValue(calendar$.selectedCells);
  const minutePrecision = useValue(calendar$.minutePrecision);
  return (
    cells && <PreviewBlocks spans={blocksToSpans(combineContinuousBlocks(cells), minutePrecision)} drawing={drawing} />
  );
}
