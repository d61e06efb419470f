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
      /** How many hours ahead of UTC the times are, all year round. */
      baseUtcOffset: number;
      cities: readonly ReferenceCity[];
    }
  >
> = {};
