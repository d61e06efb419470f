import { useEffect, useEffectEvent } from 'react';
import { Platform } from 'react-native';
import { answerForInput, isInputGivenUp } from '#/library/unsavedInput';

/**
 * Asks before what was typed is lost: the browser, when the page is reloaded or left, and we, before an update. A link
 * into the application waits for it on phones, too, unless it `outlivesPage`.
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
