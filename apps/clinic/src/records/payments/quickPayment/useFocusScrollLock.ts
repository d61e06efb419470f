const leave = (_box: unknown) => {};

/** Phones scroll only what people can scroll, too. */
export const useFocusScrollLock = () => leave;
