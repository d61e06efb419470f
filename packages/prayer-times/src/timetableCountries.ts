import type { Coordinates } from './prayers.ts';

export type ReferenceCity = Coordinates & { name: string };

/**
 * Countries that publish the times of each day, by their code, with the cities for which they do. Only those belong
 * here whose timetables the server has: everywhere else the times are calculated.
 */
export const PUBLISHED_TIMETABLES: Readonly<
  Record<
    string,
    {
      /** In which they are written, all year round: hours ahead of UTC. */
      baseUtcOffset: number;
      cities: readonly ReferenceCity[];
    }
  >
> = {};
