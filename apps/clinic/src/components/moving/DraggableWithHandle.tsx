import type { ComponentProps } from 'react';
import { DraggableWithHandleBase } from './DraggableWithHandleBase';
import type { RowHandleProps } from './RowHandle';

type Props = Omit<ComponentProps<typeof DraggableWithHandleBase>, 'id' | 'handleProps'> &
  Pick<RowHandleProps, 'id' | 'label'>;

/** A row of a `DraggableStack` that people move by its handle, and by nothing else of it. */
export const DraggableWithHandle = ({ id, label, ...row }: Props) => (
  <DraggableWithHandleBase handleProps={{ id, label }} {...row} />
);
