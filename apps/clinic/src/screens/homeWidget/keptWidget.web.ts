import type { KeptWidget } from '#/library/startup/startUp';

/** No browser has widgets, so no page loads what they need. */
export const keptWidget: KeptWidget | undefined = undefined;
