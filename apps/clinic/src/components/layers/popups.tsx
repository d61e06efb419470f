import type { Popups } from './popups.types';

/** Phones and tablets show sheets instead. */
export const popups: Popups | undefined = undefined;
