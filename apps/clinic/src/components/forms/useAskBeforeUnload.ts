import { useEffect, useEffectEvent } from 'react';
import { Platform } from 'react-native';

/** Lets the browser ask before a page is reloaded or left over what was typed into it. */
export const useAskBeforeUnload = (isDirty: () => boolean | undefined) => {
  const ask = useEffectEvent((event: BeforeUnloadEvent) => {
    if (isDirty()) event.preventDefault();
  });
  useEffect(() => {
    if (Platform.OS !== 'web') return;
    const listener = (event: BeforeUnloadEvent) => ask(event);
    globalThis.addEventListener('beforeunload', listener);
    return () => globalThis.removeEventListener('beforeunload', listener);
  }, []);
};
