import { useCalendarPendingTimes } from '../calendarContext';
import { HoverAddHint } from '../cells/HoverAddHint';
import type { GridListener } from '../interaction/gridInput.types';
import type { PageLayout } from '../pageLayout';
import type { BlockDrawing } from './blockDrawing';
import { ChosenBlock } from './ChosenBlock';
import { DragPreview } from './DragPreview';
import { PendingCreations } from './PendingCreations';
import { SelectionPreview } from './SelectionPreview';

type Props = { layout: PageLayout; drawing: BlockDrawing; listener: GridListener };

/** What goes on over the blocks of the shown page. */
export const LiveLayer = ({ layout, drawing, listener }: Props) => (
  <>
    {/* While something is being made, a press beside it only ends that. */}
    {useCalendarPendingTimes().length === 0 && <HoverAddHint gutter={drawing.gutter} />}
    <PendingCreations drawing={drawing} />
    <SelectionPreview drawing={drawing} />
    <ChosenBlock layout={layout} drawing={drawing} listener={listener} />
    <DragPreview layout={layout} drawing={drawing} />
  </>
);
