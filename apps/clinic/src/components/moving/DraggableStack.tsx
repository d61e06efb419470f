import type { ReactNode } from 'react';
import Sortable from 'react-native-sortables';
import { StackContext } from './StackContext';
import { type OnMove, useStackOrder } from './useStackOrder';

export type DraggableStackProps = {
  ids: readonly string[];
  onMove: OnMove;
  /** Draws a row in its `DraggableWithHandle`. */
  renderRow: (id: string) => ReactNode;
};

/**
 * Rows that people drag into order. Browsers have a small implementation of their own: this package needs Reanimated,
 * which would make the first load half as large again.
 *
 *     <DraggableStack
 *       ids={steps.map(({ id }) => id)}
 *       onMove={reorder}
 *       renderRow={(id) => <DraggableWithHandle id={id} label={nameOf(id)}>…</DraggableWithHandle>}
 *     />
 */
export function DraggableStack({ ids, onMove, renderRow }: DraggableStackProps) {
  const stack = useStackOrder(ids, onMove);
  return (
    <StackContext.Provider value={stack}>
      <Sortable.Grid
        data={[...stack.ids]}
        keyExtractor={(id) => id}
        renderItem={({ item }) => renderRow(item)}
        onDragEnd={({ key, toIndex }) => stack.move(key, toIndex)}
        customHandle
        rowGap={4}
        overDrag="none"
        activeItemScale={1}
        activeItemOpacity={0.9}
        inactiveItemOpacity={1}
      />
    </StackContext.Provider>
  );
}
