import type { DayTimeSpan } from './dayTime';

/** The place of a block among overlapping ones, which stand side by side, and their number. */
export type Lane = { index: number; count: number };

/** Lanes that divide a whole day, whether or not anything overlaps. */
export type FixedLanes<Meta = unknown> = {
  keys: readonly string[];
  /** The lane's key for an item. An item whose key isn't in `keys` lies across all lanes. */
  keyOf(span: DayTimeSpan<Meta>): string;
};

/** The part of a span that lies in one column. */
export type PlacedBlock<Meta = unknown> = {
  span: DayTimeSpan<Meta>;
  column: number;
  /** Minutes of the wall clock since the column's midnight, from 0 to 1440. */
  from: number;
  to: number;
  /**
   * Whether the span's own start and end lie in this column, where they can be resized, and not beyond midnight or the
   * page.
   */
  startsHere: boolean;
  endsHere: boolean;
  lane: Lane;
  /** Drawn under the other blocks, which keep their full width. */
  isBehind: boolean;
  /** Drawn under all others, and so large that its words can stand anywhere in it. */
  isBackdrop: boolean;
};

/** The blocks of each column. A column in which nothing changed stays the same list. */
export type PageLayout<Meta = unknown> = readonly (readonly PlacedBlock<Meta>[])[];
