import { observable } from '@legendapp/state';
import type { Times } from '../../../records/schedules/timeChange';

/** Where an item was dropped. Moments, not columns: they hold on every page. */
export type MovedTo = Times;

/**
 * By the item's id, until its row tells its place by itself: so a block stays where it was dropped. Each change makes a
 * new record.
 */
export const movedItems$ = observable<Readonly<Record<string, MovedTo>>>({});

/** Returns what takes the item back to where its row says, unless it was dropped elsewhere since. */
export const placeItem = (id: string, movedTo: MovedTo) => {
  movedItems$.set({ ...movedItems$.peek(), [id]: movedTo });
  return () => {
    const { [id]: latest, ...others } = movedItems$.peek();
    if (latest === movedTo) movedItems$.set(others);
  };
};
