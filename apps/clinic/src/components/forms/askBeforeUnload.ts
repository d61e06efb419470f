import { Platform } from 'react-native';
import { answerForInput, type InputOptions, isInputGivenUp } from '#/library/unsavedInput';

/**
 * Asks before something is lost, until the returned function is called: the browser does when the page is reloaded or
 * left, and the application before an update. On phones, a link into the application opens only once `isDirty` is over,
 * unless that `outlivesPage`.
 *
 * What outlives its page calls this itself. Screens with a form have `useAskBeforeUnload`, which ends with them.
 */
export const askBeforeUnload = (isDirty: () => boolean | undefined, options: InputOptions = {}): (() => void) => {
  const ask = (event: BeforeUnloadEvent) => {
    if (!isDirty() || isInputGivenUp()) return;
    event.preventDefault();
    // Chrome and Edge below 119 ask only for this.
    event.returnValue = true;
    // The browser's question holds up timers: this one is for those who stay.
    if (options.tellWhere) setTimeout(options.tellWhere);
  };
  const isWeb = Platform.OS === 'web';
  const forget = answerForInput(isDirty, options);
  if (isWeb) globalThis.addEventListener('beforeunload', ask);
  return () => {
    forget();
    if (isWeb) globalThis.removeEventListener('beforeunload', ask);
  };
};
