import { pause } from '#/utils/pause';

/*
 * Knows whether a restart of the application would lose something that was typed. Open forms and imports register a
 * function that says so for themselves.
 */

type Question = () => boolean | undefined;
export type InputOptions = {
  /** The input stays when its page closes, as a note's draft does, and only a restart would lose it. */
  outlivesPage?: boolean;
  /** Tells people where the input is that they have just chosen to keep: they may have left its page long ago. */
  tellWhere?: () => void;
};

const open = new Map<Question, InputOptions>();

export const hasUnsavedInput = (): boolean => [...open.keys()].some((isUnsaved) => isUnsaved());
/** Whether something would be lost if another page opened now. */
export const isPageUnsaved = (): boolean =>
  [...open].some(([isUnsaved, { outlivesPage }]) => !outlivesPage && isUnsaved());
export const tellWhereInputIs = (): void => {
  for (const [isUnsaved, { tellWhere }] of open) if (isUnsaved()) tellWhere?.();
};

const LOOKS_EVERY_MS = 250;
/** After this time, a page that closes has stored its input, and the form that follows it is open. */
const SETTLES_WITHIN_MS = 1000;

/** Looks again and again: input may also be saved, or emptied, while its form stays open, and nobody tells of that. */
const lookUntilOver = async (isUnsaved: () => boolean): Promise<void> => {
  while (isUnsaved()) {
    while (isUnsaved()) await pause(LOOKS_EVERY_MS);
    await pause(SETTLES_WITHIN_MS);
  }
};

const waits = new Map<() => boolean, Promise<void>>();
/** All who wait for the same share one wait, and go on in their order: of two links, the later one's page stays open. */
const whenOver = (isUnsaved: () => boolean): Promise<void> => {
  const wait = waits.get(isUnsaved) ?? lookUntilOver(isUnsaved).finally(() => waits.delete(isUnsaved));
  waits.set(isUnsaved, wait);
  return wait;
};

/** Registers an open form or import, and returns the function that removes it. */
export const answerForInput = (isUnsaved: Question, options: InputOptions = {}): (() => void) => {
  open.set(isUnsaved, options);
  return () => void open.delete(isUnsaved);
};

/** Resolves once nothing unsaved is open; at once if there is none. */
export const whenInputIsSafe = () => whenOver(hasUnsavedInput);
export const whenPageIsSaved = () => whenOver(isPageUnsaved);

/** A browser warns of unsaved input when the page begins to reload, which may be a little after `restart` returns. */
const RELOAD_BEGINS_WITHIN_MS = 5000;

let agreements = 0;

/** Whether the user has just agreed to lose what was typed, and needn't be asked again. */
export const isInputGivenUp = (): boolean => agreements > 0;

/** Runs a function that restarts the application, after the user agreed to lose what was typed. */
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
