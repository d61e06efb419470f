import { useState } from 'react';
import type { GestureResponderEvent } from 'react-native';

/** Told by browsers alone, which count the presses that follow each other quickly in one place. */
const isSecondOfDouble = (press: GestureResponderEvent | undefined) =>
  ((press?.nativeEvent as Partial<UIEvent> | undefined)?.detail ?? 0) > 1;

/**
 * Whether a task is ticked, and what ticks it or takes that back. What was pressed shows at once, until it is stored and
 * comes back; `setCompleted` answers whether it was stored.
 *
 * With its press, `toggle` ignores the second half of a double one: the list has moved up by then, and the next task
 * would be ticked off, too.
 */
export const useTaskTick = (
  completedAt: string | null,
  setCompleted: (isCompleted: boolean) => Promise<boolean>,
): { isCompleted: boolean; toggle: (press?: GestureResponderEvent) => Promise<void> } => {
  const [{ isCompleted, given }, setShown] = useState({ isCompleted: Boolean(completedAt), given: completedAt });
  if (given !== completedAt) setShown({ isCompleted: Boolean(completedAt), given: completedAt });
  const toggle = async (press?: GestureResponderEvent) => {
    if (isSecondOfDouble(press)) return;
    const next = !isCompleted;
    setShown((shown) => ({ ...shown, isCompleted: next }));
    const isStored = await setCompleted(next);
    if (!isStored) setShown({ isCompleted: Boolean(completedAt), given: completedAt });
  };
  return { isCompleted, toggle };
};
