/*
 * Knows whether something that was typed would be lost if the application were started anew now. Forms and imports answer
 * for themselves as long as they are open.
 */

type Question = () => boolean | undefined;
/** Of what stays though its page goes, as the draft of a note or an import: only a new start would lose it. */
type Options = { outlivesPage?: boolean };

const open = new Map<Question, Options>();
/** What somebody waits for the end of. */
const waiting = new Map<() => void, () => boolean>();

export const hasUnsavedInput = (): boolean => [...open.keys()].some((isUnsaved) => isUnsaved());
/** Whether something would be lost if another page opened now. */
export const isPageUnsaved = (): boolean =>
  [...open].some(([isUnsaved, { outlivesPage }]) => !outlivesPage && isUnsaved());

/** What a page still stores while it closes is stored by then, and the form that follows it is open. */
const SETTLES_WITHIN_MS = 1000;

const tellWaiting = () => {
  for (const [go, isUnsaved] of waiting) {
    if (isUnsaved()) continue;
    waiting.delete(go);
    go();
  }
};
const whenOver = (isUnsaved: () => boolean): Promise<void> =>
  new Promise((resolve) => {
    waiting.set(resolve, isUnsaved);
    tellWaiting();
  });

/** Returns what ends it. */
export const answerForInput = (isUnsaved: Question, options: Options = {}): (() => void) => {
  open.set(isUnsaved, options);
  return () => {
    open.delete(isUnsaved);
    if (waiting.size > 0) setTimeout(tellWaiting, SETTLES_WITHIN_MS);
  };
};

/** Once no form is open that holds something unsaved; at once if there is none. */
export const whenInputIsSafe = () => whenOver(hasUnsavedInput);
export const whenPageIsSaved = () => whenOver(isPageUnsaved);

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
