import { keepSame } from '#/utils/keepSame';
import type { DayAxis } from './dayAxis';
import { absoluteMinute, type DayTimeSpan, daysFrom, dayTimeAt, MINUTES_OF_DAY, minuteOfDay } from './dayTime';
import { layOutLanes } from './lanes';
import type { FixedLanes, Lane, PageLayout, PlacedBlock } from './pageLayout';
import { isCrowded } from './week/freePart';
import type { CalendarPage, LaneRules } from './weekView.types';

type Options<Meta> = {
  page: CalendarPage<Meta>;
  laneRules?: LaneRules<Meta>;
  heightOfOneMinute: number;
  /** The previous layout: unchanged parts of it are reused as the same objects, so that they are not rendered again. */
  previous?: PageLayout<Meta>;
};

/** A span in minutes since the midnight of the first covered day. */
type Stretch<Meta> = { span: DayTimeSpan<Meta>; from: number; to: number };

const stretchOf = <Meta>(axis: DayAxis, span: DayTimeSpan<Meta>): Stretch<Meta> => {
  const firstDay = daysFrom(axis.rangeStart, axis.dateForColumn(span.start.day));
  const from = firstDay * MINUTES_OF_DAY + minuteOfDay(span.start);
  // On the night when the clock is put back, a span can end at an earlier time than it began.
  return { span, from, to: from + Math.max(0, absoluteMinute(span.end) - absoluteMinute(span.start)) };
};

type Piece<Meta> = Omit<PlacedBlock<Meta>, 'lane'> & {
  /** The span as if it lasted this one day only. */
  cut: DayTimeSpan<Meta>;
  /** The index of its fixed lane; -1 means that it lies across all of them. */
  fixedLane: number;
  /** Whether a backdrop shares the width with other blocks that are behind. */
  isBeside?: boolean;
};

const cutToDay = <Meta>({ span, from, to }: Stretch<Meta>, column: number, midnight: number) => {
  const startsHere = from >= midnight;
  const endsHere = to <= midnight + MINUTES_OF_DAY;
  const minutes = { from: startsHere ? from - midnight : 0, to: endsHere ? to - midnight : MINUTES_OF_DAY };
  const cut = { ...span, start: dayTimeAt(column, minutes.from), end: dayTimeAt(column, minutes.to) };
  return { span, column, ...minutes, startsHere, endsHere, cut: startsHere && endsHere ? span : cut };
};

/** The lane of a piece among all lanes of the day: pieces that overlap in a fixed lane share its width. */
const within = (fixedLane: number, fixedCount: number, { index, count }: Lane): Lane =>
  fixedLane < 0 ? { index, count } : { index: fixedLane * count + index, count: fixedCount * count };

const placeInLanes = <Meta>(
  pieces: Piece<Meta>[],
  { compare, minHeight }: LaneRules<Meta>,
  minuteHeight: number,
  fixedCount: number,
) => {
  const lanes = layOutLanes(pieces, {
    startOf: ({ from }) => from,
    endOf: ({ from, to, cut }) => Math.max(to, from + (minHeight?.(cut) ?? 0) / minuteHeight),
    groupOf: ({ isBackdrop, isBeside, isBehind, fixedLane }) => `${isBackdrop && !isBeside} ${isBehind} ${fixedLane}`,
    compare: compare && ((one, other) => compare(one.cut, other.cut)),
  });
  const depthOf = ({ isBackdrop, isBehind }: Piece<Meta>) => Number(isBackdrop) + Number(isBehind);
  return [...lanes]
    .sort(([one], [other]) => depthOf(other) - depthOf(one) || one.from - other.from)
    .map(
      ([{ cut, fixedLane, isBeside, ...piece }, lane]): PlacedBlock<Meta> => ({
        ...piece,
        lane: within(fixedLane, fixedCount, lane),
      }),
    );
};

const needsNoHeight = () => 0;

/** Puts a backdrop whose words would have no room beside the blocks that take it. */
const placeLegibly = <Meta>(
  pieces: Piece<Meta>[],
  rules: LaneRules<Meta>,
  minuteHeight: number,
  fixedCount: number,
) => {
  const placed = placeInLanes(pieces, rules, minuteHeight, fixedCount);
  const scale = { minuteHeight, minHeight: (rules.minHeight ?? needsNoHeight) as (span: DayTimeSpan) => number };
  const crowded = placed.filter((block) => block.isBackdrop && isCrowded(block, placed, scale));
  if (crowded.length === 0) return placed;
  const inFront = placed.filter(({ isBehind }) => !isBehind);
  const makeRoom = (piece: Piece<Meta>): Piece<Meta> => {
    const block = crowded.find(({ span }) => span === piece.span);
    // Across fixed lanes, there is nothing beside which it could stand.
    if (!block || (fixedCount > 0 && piece.fixedLane < 0)) return piece;
    return isCrowded(block, inFront, scale)
      ? { ...piece, isBackdrop: false, isBehind: false }
      : { ...piece, isBeside: true };
  };
  return placeInLanes(pieces.map(makeRoom), rules, minuteHeight, fixedCount);
};

const isSameBlock = <Meta>(one: PlacedBlock<Meta>, other: PlacedBlock<Meta>) =>
  one.from === other.from &&
  one.to === other.to &&
  one.startsHere === other.startsHere &&
  one.endsHere === other.endsHere &&
  one.lane.index === other.lane.index &&
  one.lane.count === other.lane.count &&
  one.isBehind === other.isBehind &&
  one.isBackdrop === other.isBackdrop;

const keepBlocks = <Meta>(blocks: readonly PlacedBlock<Meta>[], former: readonly PlacedBlock<Meta>[] = []) => {
  const known = new Map(former.map((block) => [block.span, block]));
  return keepSame(blocks, former, (block) => {
    const same = known.get(block.span);
    return same && isSameBlock(same, block) ? same : block;
  });
};

const fixedLaneOf = <Meta>(span: DayTimeSpan<Meta>, lanes: FixedLanes<Meta> | undefined) =>
  lanes ? lanes.keys.indexOf(span.lane ?? lanes.keyOf(span)) : -1;

/** Cuts a page's spans into one block a column, and puts overlapping ones side by side. */
export const layOutPage = <Meta>({
  page: { axis, spans, lanes },
  laneRules = {},
  heightOfOneMinute,
  previous = [],
}: Options<Meta>): PageLayout<Meta> => {
  const stretches = spans.filter((span) => !laneRules.isAllDay?.(span)).map((span) => stretchOf(axis, span));
  const columns = axis.dates.map((date, column) => {
    const midnight = daysFrom(axis.rangeStart, date) * MINUTES_OF_DAY;
    const pieces = stretches
      .filter(({ from, to }) => from < midnight + MINUTES_OF_DAY && Math.max(from, to - 1) >= midnight)
      .map((stretch) => {
        const isBackdrop = laneRules.isBackdrop?.(stretch.span, lanes !== undefined) ?? false;
        return {
          ...cutToDay(stretch, column, midnight),
          isBackdrop,
          isBehind: isBackdrop || (laneRules.isBehind?.(stretch.span) ?? false),
          fixedLane: fixedLaneOf(stretch.span, lanes),
        };
      });
    return placeLegibly(pieces, laneRules, heightOfOneMinute, lanes?.keys.length ?? 0);
  });
  return keepSame(columns, previous, (blocks, column) => keepBlocks(blocks, previous[column]));
};
