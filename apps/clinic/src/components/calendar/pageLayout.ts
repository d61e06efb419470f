import type { DayTimeSpan } from './dayTime';

/** Blocks that overlap stand side by side: which place one has, and among how many. */
export type Lane = { index: number; count: number };

/** Lanes that stay from morning to evening, whatever overlaps in them. */
export type FixedLanes<Meta = unknown> = {
  keys: readonly string[];
  /** The lane of an item; it lies across all of them if its key is none of theirs. */
  keyOf(span: DayTimeSpan<Meta>): string;
};

/** The part of a span that lies in one column. */
export type PlacedBlock<Meta = unknown> = {
  span: DayTimeSpan<Meta>;
  column: number;
  /** Minutes of the wall clock since the column's midnight, from 0 to 1440. */
  from: number;
  to: number;
  /** Both false where midnight or the page cuts it: no edge can be pulled there. */
  startsHere: boolean;
  endsHere: boolean;
  lane: Lane;
  /** Drawn under the others, which take no notice of it. */
  isBehind: boolean;
};

/** The blocks of each column. A column in which nothing changed stays the same list. */
export type PageLayout<Meta = unknown> = readonly (readonly PlacedBlock<Meta>[])[];
