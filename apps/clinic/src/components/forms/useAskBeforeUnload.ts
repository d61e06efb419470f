import { useEffect, useEffectEvent } from 'react';
import { Platform } from 'react-native';
import { answerForInput, isInputGivenUp } from '#/library/unsavedInput';

/**
 * Asks before unsaved input is lost: the browser does when the page is reloaded or left, and the application before an
 * update. On phones, a link into the application opens only once the input is saved, unless that `outlivesPage`.
 */
export const useAskBeforeUnload = (isDirty: () => boolean | undefined, { outlivesPage = false } = {}) => {
  const isDirtyNow = useEffectEvent(isDirty);
  useEffect(() => {
    const ask = (event: BeforeUnloadEvent) => {
      if (isDirtyNow() && !isInputGivenUp()) event.preventDefault();
    };
    const isWeb = Platform.OS === 'web';
    const forget = answerForInput(() => isDirtyNow(), { outlivesPage });
    if (isWeb) globalThis.addEventListener('beforeunload', ask);
    return () => {
      forget();
      if (isWeb) globalThis.removeEventListener('beforeunload', ask);
    };
  }, [outlivesPage]);
};
