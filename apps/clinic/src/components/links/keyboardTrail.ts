type Press = { currentTarget: unknown };

/** Does nothing on phones, whose system keeps the keyboard's focus by itself. */
export const leadKeyboard = (_press: Press) => {};
export const useArrivalOfKeyboard = (_isShown: boolean): object | undefined => undefined;
