import type { ComponentProps } from 'react';
import { DraggableWithHandleBase } from './DraggableWithHandleBase';
import type { RowHandleProps } from './RowHandle';

type Props = Omit<ComponentProps<typeof DraggableWithHandleBase>, 'id' | 'handleProps'> &
  Pick<RowHandleProps, 'id' | 'label'>;

/** A row of a `DraggableStack` that can be dragged by its handle only. */
export const DraggableWithHandle = ({ id, label, ...row }: Props) => (
  <DraggableWithHandleBase handleProps={{ id, label }} {...row} />
);
