import { useEffect, useId, useSyncExternalStore } from 'react';

/**
 * For a component that is mounted in several places, but may be active in only one: the place that was mounted last.
 * When it is unmounted, the one before it becomes active.
 *
 *     const forms = createLastMounted();
 *     const isForemost = forms.useIsLast();
 */
export const createLastMounted = () => {
  let places: readonly string[] = [];
  const listeners = new Set<() => void>();
  const change = (next: readonly string[]) => {
    places = next;
    for (const listener of listeners) listener();
  };
  const listen = (listener: () => void) => {
    listeners.add(listener);
    return () => listeners.delete(listener);
  };
  return {
    isAnywhere: () => places.length > 0,
    /** `onLeave` is called when the place is unmounted while it is active; it must be a stable function. */
    useIsLast: (onLeave?: () => void) => {
      const id = useId();
      useEffect(() => {
        change([...places, id]);
        return () => {
          const wasLast = places.at(-1) === id;
          change(places.filter((place) => place !== id));
          if (wasLast) onLeave?.();
        };
      }, [id, onLeave]);
      return useSyncExternalStore(listen, () => places.at(-1) === id);
    },
  };
};
