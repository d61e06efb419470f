import { makeReport } from './makeReport.ts';

type Place = { key: string; bytes: number; giveUp: () => void };
type Holder = { bytes: number; places: Set<Place> };

/** Of equal ones the first, which is the oldest. */
const largestOf = <T extends { bytes: number }>(all: Iterable<T>): T | undefined => {
  let largest: T | undefined;
  for (const one of all) if (!largest || one.bytes > largest.bytes) largest = one;
  return largest;
};

/**
 * Shares out memory: each key may take all that is free. When nothing is, the key that holds most loses its largest
 * place. So whoever fills the memory only loses their own, and small requests always find room.
 *
 *     const place = room.enter(userId, () => request.destroy());
 *     if (!place.take(bytes)) return refuse();
 *     place.leave();
 */
export const makeRoom = (name: string, mostBytes: number) => {
  const report = makeReport(name);
  const holders = new Map<string, Holder>();
  let taken = 0;

  const leave = (place: Place): void => {
    const holder = holders.get(place.key);
    if (!holder?.places.delete(place)) return;
    holder.bytes -= place.bytes;
    taken -= place.bytes;
    if (holder.places.size === 0) holders.delete(place.key);
  };

  const take = (place: Place, bytes: number): boolean => {
    const holder = holders.get(place.key);
    if (!holder?.places.has(place)) return false;
    place.bytes += bytes;
    holder.bytes += bytes;
    taken += bytes;
    while (taken > mostBytes) {
      const last = largestOf(largestOf(holders.values())?.places ?? []) ?? place;
      leave(last);
      report(`More than ${mostBytes} bytes were needed, and whoever held most gave way.`);
      if (last === place) return false;
      last.giveUp();
    }
    return true;
  };

  return {
    /** `giveUp` is called when others need the room. */
    enter: (key: string, giveUp: () => void) => {
      const place: Place = { key, bytes: 0, giveUp };
      const holder = holders.get(key) ?? { bytes: 0, places: new Set() };
      holders.set(key, holder);
      holder.places.add(place);
      return {
        /** Takes more. False when this place has to give way itself, or had to before. */
        take: (bytes: number): boolean => take(place, bytes),
        leave: (): void => leave(place),
      };
    },
  };
};

export type Room = ReturnType<typeof makeRoom>;
