import { useEffect, useEffectEvent } from 'react';
import { Platform } from 'react-native';
import { answerForInput, isInputGivenUp } from '../../library/unsavedInput';

/** Asks before what was typed is lost: the browser, when the page is reloaded or left, and we, before an update. */
export const useAskBeforeUnload = (isDirty: () => boolean | undefined) => {
  const isDirtyNow = useEffectEvent(isDirty);
  useEffect(() => {
    const ask = (event: BeforeUnloadEvent) => {
      if (isDirtyNow() && !isInputGivenUp()) event.preventDefault();
    };
    const isWeb = Platform.OS === 'web';
    const forget = answerForInput(() => isDirtyNow());
    if (isWeb) globalThis.addEventListener('beforeunload', ask);
    return () => {
      forget();
      if (isWeb) globalThis.removeEventListener('beforeunload', ask);
    };
  }, []);
};
