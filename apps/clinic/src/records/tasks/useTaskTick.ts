import { useState } from 'react';
import type { GestureResponderEvent } from 'react-native';

/** Whether this is the second click of a double click. Only browsers tell. */
const isSecondOfDouble = (press: GestureResponderEvent | undefined) =>
  ((press?.nativeEvent as Partial<UIEvent> | undefined)?.detail ?? 0) > 1;

/**
 * The state of a task's checkbox, and what toggles it. The update is optimistic: the new state shows at once, and is
 * reverted if `setCompleted` returns that it wasn't stored.
 *
 * If `toggle` gets the press event, it ignores the second click of a double click: the list has moved up by then, and
 * the next task would be completed, too.
 */
export const useTaskTick = (
  completedAt: string | null,
  setCompleted: (isCompleted: boolean) => Promise<boolean>,
): { isCompleted: boolean; toggle: (press?: GestureResponderEvent) => Promise<void> } => {
  const [{ isCompleted, stored }, setShown] = useState({ isCompleted: Boolean(completedAt), stored: completedAt });
  if (stored !== completedAt) setShown({ isCompleted: Boolean(completedAt), stored: completedAt });
  const toggle = async (press?: GestureResponderEvent) => {
    if (isSecondOfDouble(press)) return;
    const next = !isCompleted;
    setShown((shown) => ({ ...shown, isCompleted: next }));
    const isStored = await setCompleted(next);
    if (!isStored) setShown({ isCompleted: Boolean(completedAt), stored: completedAt });
  };
  return { isCompleted, toggle };
};
