/*
 * Does set arithmetic on half-open spans: union, difference, intersection, and the times when too
 * many coincide. `mergeIntervals` is the base of these: it returns sorted, non-empty spans with
 * gaps between them, and the loops that use its result rely on that. Inputs may come in any order
 * and are not modified.
 */
import type { Interval } from './interval';

/** Spans that only touch don't overlap. */
export const overlaps = (a: Interval, b: Interval): boolean => a.start < b.end && b.start < a.end;

export const toInterval = ({ startsAt, endsAt }: { startsAt: number; endsAt: number }): Interval => ({
  start: startsAt,
  end: endsAt,
});

/**
 * A margin of zero or less returns the same object, so a negative one never shrinks the span.
 */
export const inflate = (interval: Interval, marginMs: number): Interval =>
  marginMs > 0 ? { start: interval.start - marginMs, end: interval.end + marginMs } : interval;

export const intervalsOverlapping = <Span extends Interval>(intervals: readonly Span[], range: Interval): Span[] =>
  intervals.filter((interval) => overlaps(interval, range));

/** Whether one of the spans holds the whole of this one. */
export const isWithinOneOf = (intervals: readonly Interval[], { start, end }: Interval): boolean =>
  intervals.some((interval) => interval.start <= start && interval.end >= end);

/** Sorts spans and merges those that overlap or touch; the earliest of them is extended. */
export const mergeIntervals = <Span extends Interval>(intervals: readonly Span[]): Span[] => {
  const merged: Span[] = [];
  // Empty and reversed spans are dropped. The filter also makes a new array, so sorting leaves the
  // caller's order alone.
  for (const span of intervals.filter((one) => one.end > one.start).sort((a, b) => a.start - b.start)) {
    const last = merged.at(-1);
    // `last` is a copy, so the input stays untouched. The maximum matters for a span inside the
    // previous one: 9-17 followed by 10-12 must still end at 17.
    if (last && span.start <= last.end) last.end = Math.max(last.end, span.end);
    else merged.push({ ...span });
  }
  return merged;
};

export const subtractIntervals = (base: readonly Interval[], cuts: readonly Interval[]): Interval[] => {
  const merged = mergeIntervals(cuts);
  return mergeIntervals(base).flatMap(({ start, end }) => {
    const left: Interval[] = [];
    // Start of what no cut has covered yet. For 9-17 with cuts 12-13 and 16.5-18, it moves from 9
    // to 13 to 18, leaving 9-12 and 13-16.5.
    let cursor = start;
    for (const cut of merged) {
      if (cut.end <= cursor) continue;
      // The cuts are sorted, so none of the later ones can reach this span either.
      if (cut.start >= end) break;
      if (cut.start > cursor) left.push({ start: cursor, end: cut.start });
      cursor = cut.end;
    }
    if (cursor < end) left.push({ start: cursor, end });
    return left;
  });
};

export const intersectIntervals = (a: readonly Interval[], b: readonly Interval[]): Interval[] => {
  const others = mergeIntervals(b);
  return mergeIntervals(a).flatMap((one) =>
    intervalsOverlapping(others, one).map((other) => ({
      start: Math.max(one.start, other.start),
      end: Math.min(one.end, other.end),
    })),
  );
};

/** The times at which `capacity` or more of the spans overlap. */
export const saturatedIntervals = (intervals: readonly Interval[], capacity: number, range: Interval): Interval[] => {
  // Without capacity the whole range is full, even with no spans, which would give the sweep below
  // nothing to go by.
  if (capacity <= 0) return [{ ...range }];
  // Net change in the number of running spans at each moment. An end and a start at the same
  // moment cancel out, so spans that touch don't count as simultaneous.
  const changes = new Map<number, number>();
  const change = (at: number, by: number) => changes.set(at, (changes.get(at) ?? 0) + by);
  for (const { start, end } of intervalsOverlapping(intervals, range)) {
    change(Math.max(start, range.start), 1);
    change(Math.min(end, range.end), -1);
  }
  const saturated: Interval[] = [];
  let running = 0;
  let since = range.start;
  for (const [at, by] of [...changes].sort(([one], [other]) => one - other)) {
    // `running` still holds the count between `since` and `at`, so it is tested before the change
    // at `at` is applied.
    if (running >= capacity) saturated.push({ start: since, end: at });
    running += by;
    since = at;
  }
  // Joins neighbouring stretches that differ only in how many spans run, such as one and then two
  // at a capacity of one.
  return mergeIntervals(saturated);
};
