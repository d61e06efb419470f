/*
 * Knows whether something that was typed would be lost if the application were started anew now. Forms and imports answer
 * for themselves as long as they are open.
 */

type Question = () => boolean | undefined;

const open = new Set<Question>();
const waiting = new Set<() => void>();

export const hasUnsavedInput = (): boolean => [...open].some((isUnsaved) => isUnsaved());

const tellWaiting = () => {
  if (hasUnsavedInput()) return;
  for (const go of waiting) go();
  waiting.clear();
};

/** Returns what ends it. */
export const answerForInput = (isUnsaved: Question): (() => void) => {
  open.add(isUnsaved);
  return () => {
    open.delete(isUnsaved);
    tellWaiting();
  };
};

/** Once no form is open that holds something unsaved; at once if there is none. */
export const whenInputIsSafe = (): Promise<void> =>
  new Promise((resolve) => {
    waiting.add(resolve);
    tellWaiting();
  });
