import { useState } from 'react';

/**
 * Whether a task is ticked, and what ticks it or takes that back. What was pressed shows at once, until it is stored and
 * comes back; `setCompleted` answers whether it was stored.
 */
export const useTaskTick = (
  completedAt: string | null,
  setCompleted: (isCompleted: boolean) => Promise<boolean>,
): { isCompleted: boolean; toggle: () => Promise<void> } => {
  const [{ isCompleted, given }, setShown] = useState({ isCompleted: Boolean(completedAt), given: completedAt });
  if (given !== completedAt) setShown({ isCompleted: Boolean(completedAt), given: completedAt });
  const toggle = async () => {
    const next = !isCompleted;
    setShown((shown) => ({ ...shown, isCompleted: next }));
    const isStored = await setCompleted(next);
    if (!isStored) setShown({ isCompleted: Boolean(completedAt), given: completedAt });
  };
  return { isCompleted, toggle };
};
