import { useValue } from '@legendapp/state/react';
import { useCalendar$, useCalendarPendingTimes } from '../calendarContext';
import { HoverAddHint } from '../cells/HoverAddHint';
import type { GridListener } from '../interaction/gridInput.types';
import type { PageLayout } from '../pageLayout';
import type { BlockDrawing } from './blockDrawing';
import { ChosenBlock } from './ChosenBlock';
import { DragPreview } from './DragPreview';
import { PendingCreations } from './PendingCreations';
import { PreviewBlocks } from './PreviewBlocks';
import { spansOfCells } from './spansOfCells';

type Props = { layout: PageLayout; drawing: BlockDrawing; listener: GridListener };

/** What the user is doing on the shown page: hints, previews and handles over its blocks. */
export const LiveLayer = ({ layout, drawing, listener }: Props) => (
  <>
    {/* No hint during a pending creation: a press beside that only dismisses it. */}
    {useCalendarPendingTimes().length === 0 && <HoverAddHint gutter={drawing.gutter} />}
    <PendingCreations drawing={drawing} />
    <SelectionPreview drawing={drawing} />
    <ChosenBlock layout={layout} drawing={drawing} listener={listener} />
    <DragPreview layout={layout} drawing={drawing} />
  </>
);

/** The empty time that is being selected. */
function SelectionPreview({ drawing }: { drawing: BlockDrawing }) {
  const calendar$ = useCalendar$();
  const cells = useValue(calendar$.selectedCells);
  const minutePrecision = useValue(calendar$.minutePrecision);
  return cells && <PreviewBlocks spans={spansOfCells(cells, minutePrecision)} drawing={drawing} />;
}
