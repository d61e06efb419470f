// Phones have no keys but those of the field that has the focus.
export const isCharacter = (_key: string) => false;
export const holdKeys = (_first?: unknown) => () => {};
export const dropKeys = () => {};
export const holdUntilFocus = (_isMeant?: (focused: Element) => boolean) => () => {};
export const holdUntilOpen = () => {};
