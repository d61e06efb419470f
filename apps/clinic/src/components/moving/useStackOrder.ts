import { useMemo, useRef, useState } from 'react';
import type { StackState } from './StackContext';

/** Called with the moved row and the new order. If it resolves to `false`, the row moves back to its place. */
export type OnMove = (id: string, ids: readonly string[]) => unknown;

type Moved = {
  given: string;
  ids: readonly string[];
  /** All orders that led to this one: `ids` may still go through them, one by one. */
  steps: readonly string[];
};

/** An optimistic order of rows: a moved one stays where it was dropped until `ids` have the new order, too. */
export const useStackOrder = (ids: readonly string[], onMove: OnMove): StackState => {
  const given = ids.join();
  const [moved, setMoved] = useState<Moved>();
  if (moved && moved.given !== given) {
    const isStep = moved.steps.includes(given) && given !== moved.ids.join();
    // Any other order replaces it, also the former one: a colleague has undone the move, or the server refused it.
    setMoved(isStep ? { ...moved, given } : undefined);
  }
  const shown = moved?.given === given ? moved.ids : ids;
  const latest = useRef({ given, shown, onMove });
  latest.current = { given, shown, onMove };

  const [move] = useState(() => async (id: string, to: number) => {
    const { given, shown, onMove } = latest.current;
    if (!shown.includes(id) || shown.indexOf(id) === to) return;
    const rest = shown.filter((other) => other !== id);
    const next = [...rest.slice(0, to), id, ...rest.slice(to)];
    setMoved((before) => ({ given, ids: next, steps: [...(before?.steps ?? []), next.join()] }));
    if ((await onMove(id, next)) === false) setMoved(undefined);
  });
  const [moveBy] = useState(() => (id: string, places: number) => move(id, latest.current.shown.indexOf(id) + places));
  return useMemo(() => ({ ids: shown, move, moveBy }), [shown, move, moveBy]);
};
