import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StackContext } from './StackContext';
import { type OnMove, useStackOrder } from './useStackOrder';

export type DraggableStackProps = {
  ids: readonly string[];
  onMove: OnMove;
  /** Draws a row in its `DraggableWithHandle`. */
  renderRow: (id: string) => ReactNode;
};

/**
 * Rows that people put in order, one below the other.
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
      <View className="gap-1">
        {stack.ids.map((id) => (
          <View key={id}>{renderRow(id)}</View>
        ))}
      </View>
    </StackContext.Provider>
  );
}
