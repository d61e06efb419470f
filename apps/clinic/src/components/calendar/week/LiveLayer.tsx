import type { PageLayout } from '../pageLayout';
import type { BlockDrawing } from './blockDrawing';
import { DragPreview } from './DragPreview';
import { PendingCreations } from './PendingCreations';
import { SelectionPreview } from './SelectionPreview';

type Props = { layout: PageLayout; drawing: BlockDrawing };

/** What goes on over the blocks of the shown page. */
export const LiveLayer = ({ layout, drawing }: Props) => (
  <>
    <PendingCreations drawing={drawing} />
    <SelectionPreview drawing={drawing} />
    <DragPreview layout={layout} drawing={drawing} />
  </>
);
