import { Platform } from 'react-native';
import { answerForInput, isInputGivenUp } from '#/library/unsavedInput';

/**
 * Asks before something is lost, until the returned function is called: the browser does when the page is reloaded or
 * left, and the application before an update. On phones, a link into the application opens only once `isDirty` is over,
 * unless that `outlivesPage`.
 *
 * What outlives its page calls this itself. Screens with a form have `useAskBeforeUnload`, which ends with them.
 */
export const askBeforeUnload = (isDirty: () => boolean | undefined, { outlivesPage = false } = {}): (() => void) => {
  const ask = (event: BeforeUnloadEvent) => {
    if (isDirty() && !isInputGivenUp()) event.preventDefault();
  };
  const isWeb = Platform.OS === 'web';
  const forget = answerForInput(isDirty, { outlivesPage });
  if (isWeb) globalThis.addEventListener('beforeunload', ask);
  return () => {
    forget();
    if (isWeb) globalThis.removeEventListener('beforeunload', ask);
  };
};
