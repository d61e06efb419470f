/** Phones and tablets are driven by fingers. */
export const hasMouse = () => false;
/** Calls the listener when a mouse comes or goes, which it never does here; returns the remover. */
export const followMouse = (_listener: (hasMouse: boolean) => void) => () => {};
