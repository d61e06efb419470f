type Press = { currentTarget: unknown };

/** Phones keep the place of a keyboard themselves. */
export const leadKeyboard = (_press: Press) => {};
export const useArrivalOfKeyboard = (_isShown: boolean): object | undefined => undefined;
