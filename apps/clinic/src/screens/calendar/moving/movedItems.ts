import { observable } from '@legendapp/state';
import type { Times } from '#/records/schedules/timeChange';

/** The times at which an item was dropped. Dates, not columns, so that they hold on every page. */
export type MovedTo = Times;

/**
 * Optimistic updates: where items were dropped, by their ids. An entry is removed once the item's row has the new
 * times, so the block does not jump back meanwhile.
 */
export const movedItems$ = observable<Readonly<Record<string, MovedTo>>>({});

/** Shows an item where it was dropped. Returns a function that undoes this, unless it was dropped elsewhere since. */
export const placeItem = (id: string, movedTo: MovedTo) => {
  movedItems$.set({ ...movedItems$.peek(), [id]: movedTo });
  return () => {
    const { [id]: latest, ...others } = movedItems$.peek();
    if (latest === movedTo) movedItems$.set(others);
  };
};
