import type { Lane } from './pageLayout';

type Rules<Item> = {
  /** In minutes, counted from anywhere. */
  startOf: (item: Item) => number;
  endOf: (item: Item) => number;
  /** Items of different groups take no notice of each other. */
  groupOf: (item: Item) => unknown;
  /** The order in which those that overlap choose their lanes; that of time unless said. */
  compare?: (one: Item, other: Item) => number;
};

const groupItems = <Item>(items: readonly Item[], { groupOf }: Rules<Item>) => {
  const groups = new Map<unknown, Item[]>();
  for (const item of items) {
    const group = groups.get(groupOf(item));
    if (group) group.push(item);
    else groups.set(groupOf(item), [item]);
  }
  return [...groups.values()];
};

/** Items that hang together, each overlapping another. */
const splitIntoClusters = <Item>(items: Item[], { startOf, endOf }: Rules<Item>) => {
  const clusters: Item[][] = [];
  let clusterEnd = Number.NEGATIVE_INFINITY;
  for (const item of items.sort((one, other) => startOf(one) - startOf(other) || endOf(one) - endOf(other))) {
    if (startOf(item) < clusterEnd) clusters.at(-1)?.push(item);
    else clusters.push([item]);
    clusterEnd = Math.max(clusterEnd, endOf(item));
  }
  return clusters;
};

/** Puts items that overlap side by side. All that hang together are equally wide. */
export const layOutLanes = <Item>(items: readonly Item[], rules: Rules<Item>): Map<Item, Lane> => {
  const { startOf, endOf, compare } = rules;
  const placed = new Map<Item, Lane>();
  for (const cluster of groupItems(items, rules).flatMap((group) => splitIntoClusters(group, rules))) {
    const lanes: Item[][] = [];
    const indexes = (compare ? cluster.sort(compare) : cluster).map((item) => {
      const overlapsItem = (other: Item) => endOf(other) > startOf(item) && startOf(other) < endOf(item);
      const free = lanes.findIndex((lane) => !lane.some(overlapsItem));
      if (free < 0) return lanes.push([item]) - 1;
      lanes[free]?.push(item);
      return free;
    });
    for (const [at, item] of cluster.entries()) placed.set(item, { index: indexes[at] ?? 0, count: lanes.length });
  }
  return placed;
};

/** Stays free at the end of each column, so that a new item can be made beside a crowded time. */
const CREATE_GUTTER = 30;
const CREATE_GUTTER_OF_SINGLE_COLUMN = 50;
/** Of a column: in narrow ones blocks would have no room left. */
const MAX_CREATE_GUTTER = 0.3;

type Geometry = {
  cellWidth: number;
  numColumns: number;
  columnIndex: number;
  laneIndex: number;
  laneCount: number;
  reservedCreateGutter?: number;
};

/** In points from the start edge of the grid. */
export const blockHorizontalGeometry = ({
  cellWidth,
  numColumns,
  columnIndex,
  laneIndex,
  laneCount,
  reservedCreateGutter = Math.min(
    numColumns === 1 ? CREATE_GUTTER_OF_SINGLE_COLUMN : CREATE_GUTTER,
    MAX_CREATE_GUTTER * cellWidth,
  ),
}: Geometry) => {
  const maxTotalWidth = cellWidth - reservedCreateGutter;
  const width = maxTotalWidth / Math.max(1, laneCount);
  return { start: columnIndex * cellWidth + Math.max(0, laneIndex) * width, width, maxTotalWidth };
};
