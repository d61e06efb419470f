import type { KeptWidget } from '#/library/startup/startUp';

/** Browsers have no widgets, so no page loads the code for them. */
export const keptWidget: KeptWidget | undefined = undefined;
