/*
 * Draws the rows in the order kept by `useStackOrder` and starts drags from a single pointer
 * listener on the whole list. The listener finds the pressed row among the list's children and
 * hands it to `dragRow`, which moves the elements without rendering. On release, the row's id and
 * new index go to `stack.move`.
 */
import { useRef } from 'react';
import { flushSync } from 'react-dom';
import { View } from 'react-native';
import { ListRow } from '../lists/ListRow';
import type { DraggableStackProps } from './DraggableStack';
import { dragRow } from './dragRow';
import { StackContext } from './StackContext';
import { useStackOrder } from './useStackOrder';

export function DraggableStack({ ids, onMove, renderRow }: DraggableStackProps) {
  const box = useRef<View>(null);
  const stack = useStackOrder(ids, onMove);

  const handlePointerDown = ({ nativeEvent }: { nativeEvent: object }) => {
    const down = nativeEvent as PointerEvent;
    const element = box.current as unknown as HTMLElement;
    const target = down.target as HTMLElement;
    const row = [...element.children].find((child) => child.contains(target));
    if (down.button !== 0 || !down.isPrimary || !row || !target.closest('[data-drag-handle]')) return;
    const id = row.getAttribute('data-row') ?? '';
    // `dragRow` measures the rows right after this call, so React must have put them in their new
    // order by then.
    dragRow(element, row as HTMLElement, down, (to) => flushSync(() => void stack.move(id, to)));
  };
  return (
    <StackContext.Provider value={stack}>
      <View
        ref={box}
        role={stack.ids.length > 0 ? 'list' : undefined}
        className="gap-1"
        onPointerDown={handlePointerDown}
      >
        {stack.ids.map((id) => (
          <ListRow key={id} {...{ dataSet: { row: id } }}>
            {renderRow(id)}
          </ListRow>
        ))}
      </View>
    </StackContext.Provider>
  );
}
