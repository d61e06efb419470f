import { observable } from '@legendapp/state';

/** The system's sheets that may be open, each with the time at which it was requested. */
const sheets = new Map<symbol, number>();

/** Whether the system shows something of its own: a picker, its share sheet, a browser. */
export const isSystemSheetOpen$ = observable(false);

const remove = (sheet: symbol) => {
  sheets.delete(sheet);
  isSystemSheetOpen$.set(sheets.size > 0);
};

/** Wraps each call that shows such a sheet and resolves when it has gone: an iPhone puts it beneath our own layers. */
export const aboveLayers = async <T>(show: () => Promise<T>): Promise<T> => {
  const sheet = Symbol();
  sheets.set(sheet, Date.now());
  isSystemSheetOpen$.set(true);
  try {
    return await show();
  } finally {
    remove(sheet);
  }
};

/** How long a sheet may take to appear. A touch before that may be the second one of a double tap. */
const OPENING_LIMIT_MS = 2000;

/**
 * The application was touched, so no sheet lies over it. Some never say that they have gone: the share sheet does not
 * after a message that was begun from there and given up.
 */
export const forgetSilentSheets = () => {
  for (const [sheet, requestedAt] of sheets) if (Date.now() - requestedAt > OPENING_LIMIT_MS) remove(sheet);
};
