/*
 * Subscribes to the selected cells and the minute precision, and draws the spans they form as
 * previews, so that a changed selection needs no render of the parent.
 */
import { useValue } from '@legendapp/state/react';
import { useCalendar$ } from '../calendarContext';
import type { BlockDrawing } from './blockDrawing';
import { PreviewBlocks } from './PreviewBlocks';
import { spansOfCells } from './spansOfCells';

/** The empty time that is being selected. */
export function SelectionPreview({ drawing }: { drawing: BlockDrawing }) {
  const calendar$ = useCalendar$();
  const cells = useValue(calendar$.selectedCells);
  const minutePrecision = useValue(calendar$.minutePrecision);
  // Without a selection nothing is drawn. No `lane` is passed, as `spansOfCells` already puts the
  // cells' lane on each span.
  return cells && <PreviewBlocks spans={spansOfCells(cells, minutePrecision)} drawing={drawing} />;
}
