import type { AnchoredAt } from './anchoredAt';

/** In browsers nothing lies beneath: a page that is opened by its address would also wait for the other one. */
export const anchoredAt: AnchoredAt = () => undefined;
