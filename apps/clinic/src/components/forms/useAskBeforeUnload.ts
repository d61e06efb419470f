import { useEffect, useEffectEvent } from 'react';
import { askBeforeUnload } from './askBeforeUnload';

/** Asks before the unsaved input of a screen is lost, for as long as that is mounted. */
export const useAskBeforeUnload = (isDirty: () => boolean | undefined, { outlivesPage = false } = {}) => {
  const isDirtyNow = useEffectEvent(isDirty);
  useEffect(() => askBeforeUnload(() => isDirtyNow(), { outlivesPage }), [outlivesPage]);
};
