/*
 * Knows whether something that was typed would be lost if the application were started anew now. Forms and imports answer
 * for themselves as long as they are open.
 */

type Question = () => boolean | undefined;

const open = new Set<Question>();
const waiting = new Set<() => void>();

export const hasUnsavedInput = (): boolean => [...open].some((isUnsaved) => isUnsaved());

/** What a page still stores while it closes is stored by then, and the form that follows it is open. */
const SETTLES_WITHIN_MS = 1000;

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
    if (waiting.size > 0) setTimeout(tellWaiting, SETTLES_WITHIN_MS);
  };
};

/** Once no form is open that holds something unsaved; at once if there is none. */
export const whenInputIsSafe = (): Promise<void> =>
  new Promise((resolve) => {
    waiting.add(resolve);
    tellWaiting();
  });

/** The browser asks as soon as the page begins to reload, which may be a little after it was told to. */
const RELOAD_BEGINS_WITHIN_MS = 5000;

let agreements = 0;

/** Whether the person has just agreed to lose what was typed: nobody asks them a second time. */
export const isInputGivenUp = (): boolean => agreements > 0;

/** Runs what starts the application anew, after the person agreed to lose what was typed. */
export const giveUpInput = async (restart: () => Promise<unknown>): Promise<void> => {
  agreements += 1;
  const end = () => {
    agreements -= 1;
  };
  try {
    await restart();
    setTimeout(end, RELOAD_BEGINS_WITHIN_MS);
  } catch (error) {
    end();
    throw error;
  }
};
