import { observable } from '@legendapp/state';

/** Where an item was dropped. Moments, not columns: they hold on every page. */
export type MovedTo = { startDate: Date; endDate: Date };

/** By the item's id, until its row tells its place by itself: so a block stays where it was dropped. */
export const movedItems$ = observable<Readonly<Record<string, MovedTo>>>({});
