import type { Lane } from './pageLayout';

type Rules<Item> = {
  /** In minutes from any common origin. */
  startOf: (item: Item) => number;
  endOf: (item: Item) => number;
  /** Items of different groups are laid out independently, and may lie over each other. */
  groupOf: (item: Item) => unknown;
  /** The order in which overlapping items choose their lanes; by time if left out. */
  compare?: (one: Item, other: Item) => number;
};

type Entry<Item> = { item: Item; start: number; end: number };

const groupEntries = <Item>(items: readonly Item[], { startOf, endOf, groupOf }: Rules<Item>) => {
  const groups = new Map<unknown, Entry<Item>[]>();
  for (const item of items) {
    const entry = { item, start: startOf(item), end: endOf(item) };
    const group = groups.get(groupOf(item));
    if (group) group.push(entry);
    else groups.set(groupOf(item), [entry]);
  }
  return [...groups.values()];
};

/** Groups of entries that are connected by overlaps. */
const splitIntoClusters = <Item>(entries: Entry<Item>[]) => {
  const clusters: Entry<Item>[][] = [];
  let clusterEnd = Number.NEGATIVE_INFINITY;
  for (const entry of entries.sort((one, other) => one.start - other.start || one.end - other.end)) {
    if (entry.start < clusterEnd) clusters.at(-1)?.push(entry);
    else clusters.push([entry]);
    clusterEnd = Math.max(clusterEnd, entry.end);
  }
  return clusters;
};

/** Puts overlapping items side by side. All items of a cluster that is connected by overlaps are equally wide. */
export const layOutLanes = <Item>(items: readonly Item[], rules: Rules<Item>): Map<Item, Lane> => {
  const { compare } = rules;
  const placed = new Map<Item, Lane>();
  for (const cluster of groupEntries(items, rules).flatMap(splitIntoClusters)) {
    if (compare) cluster.sort((one, other) => compare(one.item, other.item));
    const lanes: Entry<Item>[][] = [];
    const indexes = cluster.map((entry) => {
      const isFree = (lane: Entry<Item>[]) => lane.every(({ start, end }) => end <= entry.start || start >= entry.end);
      const free = lanes.findIndex(isFree);
      if (free < 0) return lanes.push([entry]) - 1;
      lanes[free]?.push(entry);
      return free;
    });
    for (const [at, { item }] of cluster.entries()) {
      placed.set(item, { index: indexes[at] ?? 0, count: lanes.length });
    }
  }
  return placed;
};

/** In points: the strip that stays free at the end of each day, for adding something beside a crowded time. */
const CREATE_GUTTER = { mouse: 14, finger: 28 };
/** The largest part of a day that the strip may take: otherwise the blocks of a narrow day would have no room. */
const MAX_CREATE_GUTTER = 0.3;

export const createGutterOf = (cellWidth: number, hand: keyof typeof CREATE_GUTTER) =>
  Math.min(CREATE_GUTTER[hand], MAX_CREATE_GUTTER * cellWidth);

type Geometry = {
  cellWidth: number;
  columnIndex: number;
  laneIndex: number;
  laneCount: number;
  reservedCreateGutter?: number;
};

/** A block's place, in points from the start edge of the grid. */
export const blockHorizontalGeometry = ({
  cellWidth,
  columnIndex,
  laneIndex,
  laneCount,
  reservedCreateGutter = 0,
}: Geometry) => {
  const width = (cellWidth - reservedCreateGutter) / Math.max(1, laneCount);
  return { start: columnIndex * cellWidth + Math.max(0, laneIndex) * width, width };
};
