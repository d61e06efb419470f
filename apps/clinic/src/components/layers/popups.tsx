import type { Popups } from './popups.types';

/** Undefined on phones and tablets, which show sheets instead. */
export const popups: Popups | undefined = undefined;
