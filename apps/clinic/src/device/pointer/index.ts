/** Phones and tablets are driven by fingers. */
export const hasMouse = () => false;
/** Calls the listener when that changes; returns the remover. */
export const followMouse = (_listener: (hasMouse: boolean) => void) => () => {};
