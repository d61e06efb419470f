import { makeReport } from './makeReport.ts';

type Place = { key: string; bytes: number; giveUp: () => void };
type Holder = { bytes: number; places: Set<Place> };

/** Of equal ones the first, which is the oldest. */
const largestOf = <T extends { bytes: number }>(all: Iterable<T>): T | undefined => {
  let largest: T | undefined;
  for (const one of all) if (!largest || one.bytes > largest.bytes) largest = one;
  return largest;
};

/** Of the room, held beside one's largest place: colleagues behind one address hold less. */
const MUCH = 1 / 32;

/** What a key holds beside its largest place; of equal ones the newest is the largest. */
const crowdOf = ({ bytes, places }: Holder) => {
  let largest: Place | undefined;
  for (const place of places) if (!largest || place.bytes >= largest.bytes) largest = place;
  return { bytes: bytes - (largest?.bytes ?? 0), places, largest };
};

/**
 * Shares out memory: each key may take all that is free. When nothing is, the key that holds most loses its largest
 * place. So whoever fills the memory only loses their own, and small requests always find room.
 *
 * An import needs most of the room. So it is spared while somebody holds much, and enough, beside their own largest place:
 * else whoever asks for hundreds of small things at once would keep out all imports.
 *
 *     const place = room.enter(userId, () => request.destroy());
 *     if (!place.take(bytes)) return refuse();
 *     place.leave();
 *
 * `isForArrivals`: places grow while something arrives. Unless a key has more than half of the room, the place that hasn't
 * grown for longest gives way: else many who send a part and then stop would keep out whoever sends a lot.
 */
export const makeRoom = (name: string, mostBytes: number, { isForArrivals = false } = {}) => {
  const report = makeReport(name);
  const holders = new Map<string, Holder>();
  /** The one that hasn't grown for longest stands first. */
  const places = new Set<Place>();
  let taken = 0;

  const leave = (place: Place): void => {
    const holder = holders.get(place.key);
    if (!holder?.places.delete(place)) return;
    places.delete(place);
    holder.bytes -= place.bytes;
    taken -= place.bytes;
    if (holder.places.size === 0) holders.delete(place.key);
  };

  const nextToGiveWay = (): Place | undefined => {
    const largest = largestOf(holders.values());
    if (isForArrivals && largest && largest.bytes <= mostBytes / 2) return places.values().next().value;
    const crowd = largestOf([...holders.values()].filter(({ places }) => places.size > 1).map(crowdOf));
    const isEnough = crowd && crowd.bytes >= Math.max(taken - mostBytes, MUCH * mostBytes);
    if (!isEnough) return largestOf(largest?.places ?? []);
    return largestOf([...crowd.places].filter((place) => place !== crowd.largest));
  };

  const take = (place: Place, bytes: number): boolean => {
    const holder = holders.get(place.key);
    if (!holder?.places.has(place)) return false;
    place.bytes += bytes;
    holder.bytes += bytes;
    taken += bytes;
    places.delete(place);
    places.add(place);
    while (taken > mostBytes) {
      const last = nextToGiveWay() ?? place;
      leave(last);
      report(`More than ${mostBytes} bytes were needed, and somebody had to give way.`);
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
      places.add(place);
      return {
        /** Takes more. False when this place has to give way itself, or had to before. */
        take: (bytes: number): boolean => take(place, bytes),
        leave: (): void => leave(place),
      };
    },
  };
};

export type Room = ReturnType<typeof makeRoom>;
