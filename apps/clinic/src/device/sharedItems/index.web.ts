import type { SharedItems } from './SharedItems';

export type { SharedItem, SharedItems } from './SharedItems';

/** Other applications share with applications, not with pages. */
export const sharedItems = 'unsupported' as SharedItems | 'unsupported';
