import { observable } from '@legendapp/state';

/** Each with the time at which it was asked for. */
const sheets = new Map<symbol, number>();

/** Whether the system shows something of its own: a picker, its share sheet, a browser. */
export const isSystemSheetOpen$ = observable(false);

const remove = (sheet: symbol) => {
  sheets.delete(sheet);
  isSystemSheetOpen$.set(sheets.size > 0);
};

/** Around each call that shows such a sheet and resolves when it has gone: an iPhone puts it beneath our own layers. */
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

/** Until then a sheet may still be on its way, and the touch be the second of somebody who taps twice. */
const COMES_WITHIN_MS = 2000;

/**
 * The application was touched, so no sheet lies over it. Some never say that they have gone: the share sheet does not
 * after a message that was begun from there and given up.
 */
export const forgetSilentSheets = () => {
  for (const [sheet, askedAt] of sheets) if (Date.now() - askedAt > COMES_WITHIN_MS) remove(sheet);
};
