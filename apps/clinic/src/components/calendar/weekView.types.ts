import type { ComponentType, ReactNode } from 'react';
import type { BlockAction } from './affordances/BlockHandles';
import type { CellBox } from './cells';
import type { DayAxis } from './dayAxis';
import type { DayTime, DayTimeSpan } from './dayTime';
import type { FixedLanes, PageLayout } from './pageLayout';

/** What the user may do with a block. */
export type BlockRules = {
  /** The block takes neither presses nor drags. */
  isReadOnly?: boolean;
  /** True by default. */
  isMovable?: boolean;
  /** True by default. */
  isResizable?: boolean;
  /** A move must leave the whole block in one day, on the shown page. */
  staysInDay?: boolean;
};

/**
 * The part of a backdrop that no other block covers, in shares of its height and width. `drawnHeight` and `drawnWidth`
 * are those of this part.
 */
export type FreePart = { freeTop: number; freeHeight: number; freeStart: number; freeWidth: number };

/** Renders one block, filling its parent. It has no gestures: the grid handles all of them. */
export type ConcreteTimeProps<Meta = unknown> = Partial<FreePart> & {
  timeSpan: DayTimeSpan<Meta>;
  columnIndex: number;
  indexOfTimeInOverlappingBlocks: number;
  numOfOverlappingBlocks: number;
  /** In points, and rounded down to `blockSteps`, so that a block without room for more isn't rendered again. */
  drawnHeight: number;
  /** The width, rounded in the same way: a lane of a phone's week has no room for more than a name. */
  drawnWidth: number;
  /** Other blocks cover it, and `drawnHeight` is only the height above them. */
  isCovered?: boolean;
  /** Whether this is a preview of a drag or a selection. */
  isPreview?: boolean;
};

/** Stands in selected empty time, and asks what to create there. */
export type PendingCreationProps<Meta = unknown> = {
  timeSpan: DayTimeSpan<Meta>;
  columnIndex: number;
  onCreationCancel: () => void;
};

/** The content of a page: its days, and their items. */
export type CalendarPage<Meta = unknown> = {
  axis: DayAxis;
  spans: readonly DayTimeSpan<Meta>[];
  /** The fixed lanes of each day. Without them, items stand side by side only where they overlap. */
  lanes?: FixedLanes<Meta>;
};

export type BackgroundProps = {
  /** The blocks that lie over the background. */
  layout: PageLayout;
  /** In points: the strip that stays free at the end of each day. */
  gutter: number;
};

export type CellProps = { column: number; cellWidth: number };

export type LaneHeadProps = { laneKey: string; width: number };

export type LaneRules<Meta = unknown> = {
  /** The span is shown in the all-day row instead of among the hours. */
  isAllDay?: (span: DayTimeSpan<Meta>) => boolean;
  /** The span is drawn behind the others, and neither group makes the other narrower. */
  isBehind?: (span: DayTimeSpan<Meta>) => boolean;
  /**
   * The span is drawn under all others, and only in its fixed lane if there are some. It makes others narrower only where
   * they would leave its words no room.
   */
  isBackdrop?: (span: DayTimeSpan<Meta>, hasFixedLanes: boolean) => boolean;
  /** The order of blocks that overlap. */
  compare?: (one: DayTimeSpan<Meta>, other: DayTimeSpan<Meta>) => number;
  /** In points: a block that is drawn higher than its time takes that much room. */
  minHeight?: (span: DayTimeSpan<Meta>) => number;
  /** In points: the strip that stays free at the end of each day; by default as wide as a finger or a mouse needs. */
  createGutter?: number;
};

/** The grid's zoom. All heights are those of a row, in points. */
export type ZoomProps = {
  /** The stored height; 0 fits the shown hours into the viewport. */
  cellHeight: number;
  minCellHeight: number;
  maxCellHeight: number;
  /** Called at the end of a pinch. */
  onCellHeightChange?: (height: number) => void;
  /** Called with the height at which the shown hours fit into the viewport. */
  onFitCellHeightChange?: (height: number) => void;
};

export type WeekViewProps<Meta = unknown> = {
  direction: 'ltr' | 'rtl';
  minutePrecision: number;
  page: CalendarPage<Meta>;
  /** The pages beside the shown one, with which the grid can be swiped; undefined while they load. */
  neighbours?: { previous?: CalendarPage<Meta>; next?: CalendarPage<Meta> };
  /** A swipe requests the next page (1) or the previous one (-1); the caller answers with another `page`. */
  onPageChange?: (delta: 1 | -1) => void;

  zoom: ZoomProps;
  /** In minutes after midnight; the whole day if left out. */
  visibleTimeRange?: { startMinute: number; endMinute: number };
  /** The hours and minutes near the top of the viewport at first. */
  initialScrollTime?: readonly [number, number];
  /** Each new object scrolls to its time, and with `isBeginning` brings that near the top of the viewport. */
  scrollToTimeRequest?: { hours: number; minutes: number; isBeginning?: boolean } | null;

  concreteTimeComponent: ComponentType<ConcreteTimeProps<Meta>>;
  /** The heights and widths, ascending, from which on a block shows more. It isn't rendered again between them. */
  blockSteps?: { heights: readonly number[]; widths: readonly number[] };
  laneRules?: LaneRules<Meta>;
  blockRules?: (span: DayTimeSpan<Meta>) => BlockRules;
  /** Buttons on the chosen block, beside its handles. */
  blockActions?: (span: DayTimeSpan<Meta>) => readonly BlockAction[];
  /** The accessible name of a block in the column of `day`. */
  blockLabel: (span: DayTimeSpan<Meta>, day: Date) => string;
  /** Left out, a finger's press shows the block's handles. */
  onBlockPress?: (span: DayTimeSpan<Meta>) => void;
  /** The user pressed Delete or Backspace on the block. */
  onBlockDelete?: (span: DayTimeSpan<Meta>) => void;
  /** A long press or a right click; `at` is the place in the window. */
  onBlockLongPress?: (span: DayTimeSpan<Meta>, at: { x: number; y: number }) => void;
  /** `start.day` lies before the first column or after the last one if the block was dropped beyond the page's edge. */
  onTimeMove?: (id: string, start: DayTime, span: DayTimeSpan<Meta>) => void;
  onTimeResize?: (id: string, span: DayTimeSpan<Meta>, former: DayTimeSpan<Meta>) => void;
  transformResize?: (box: CellBox, edge: 'start' | 'end') => CellBox;

  /** The selected empty time, whose state the caller keeps. Without the handler below, nothing can be selected. */
  pendingCreationTimes?: readonly DayTimeSpan<Meta>[];
  onPendingCreationTimesChange?: (spans: readonly DayTimeSpan<Meta>[]) => void;
  /** Lets one drag select the same hours of several days; each day then has a span of its own. */
  selectsSeveralDays?: boolean;
  pendingCreationComponent?: ComponentType<PendingCreationProps<Meta>>;

  /** Rendered behind the blocks of each page, over the whole day from midnight to midnight. */
  backgroundComponent?: ComponentType<BackgroundProps>;
  /** Rendered in front of the shown page's blocks. It takes presses only on its own controls. */
  overlayComponent?: ComponentType;
  headerRowCell?: ComponentType<CellProps>;
  /** Replaces `headerRowCell` where the page has fixed lanes, one for each lane. */
  laneHead?: ComponentType<LaneHeadProps>;
  allDayRowCell?: ComponentType<CellProps>;
  /** The height of the day headers and the all-day row together. */
  horizontalHeaderHeight: number;
  /** Stands beside the all-day row, above the hours, and is as high as that row. */
  corner?: ReactNode;
  /** Stands above `corner`, beside the day headers. */
  headCorner?: ReactNode;
  /** The width of the hours; 0 hides them. */
  verticalHeaderWidth: number;
  currentTime?: Date;
  testID?: string;
};
