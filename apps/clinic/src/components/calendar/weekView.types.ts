import type { ComponentType, ReactNode } from 'react';
import type { BlockAction } from './affordances/BlockHandles';
import type { CellBox } from './cells';
import type { DayAxis } from './dayAxis';
import type { DayTime, DayTimeSpan } from './dayTime';
import type { FixedLanes, Lane, PageLayout } from './pageLayout';

/** What may be done with a block by hand. */
export type BlockRules = {
  /** Takes neither presses nor drags. */
  isReadOnly?: boolean;
  /** Both true unless said. */
  isMovable?: boolean;
  isResizable?: boolean;
  /** Wherever it is moved, it ends by midnight, and on this page. */
  staysInDay?: boolean;
};

/** Draws one block and fills the place that it is given. It has no gestures: the grid hears all of them. */
export type ConcreteTimeProps<Meta = unknown> = {
  timeSpan: DayTimeSpan<Meta>;
  columnIndex: number;
  indexOfTimeInOverlappingBlocks: number;
  numOfOverlappingBlocks: number;
  /** In points, at rest, and in steps: a block that has room for no more than before isn't drawn anew. */
  drawnHeight: number;
  /** The same of its width: a lane of a phone's week has no room for more than a name. */
  drawnWidth: number;
  /** Others lie over it, and `drawnHeight` is only what can be seen above them. */
  isCovered?: boolean;
  /** Follows the pointer, or fills what has just been selected. */
  isPreview?: boolean;
};

/** Stands where something new is to be made, and asks what. */
export type PendingCreationProps<Meta = unknown> = {
  timeSpan: DayTimeSpan<Meta>;
  columnIndex: number;
  onCreationCancel: () => void;
};

/** What a page shows: the days, and what lies in them. */
export type CalendarPage<Meta = unknown> = {
  axis: DayAxis;
  spans: readonly DayTimeSpan<Meta>[];
  /** Of each of its days; without them only what overlaps stands side by side. */
  lanes?: FixedLanes<Meta>;
};

export type BackgroundProps = {
  /** What will lie over it. */
  layout: PageLayout;
  /** In points: stays free at the end of each day. */
  gutter: number;
};

export type CellProps = { column: number; cellWidth: number };

export type LaneHeadProps = { laneKey: string; width: number };

export type LaneRules<Meta = unknown> = {
  /** Has no place among the hours: the row above them shows it. */
  isAllDay?: (span: DayTimeSpan<Meta>) => boolean;
  /** Blocks of another group don't make each other narrower. */
  isBehind?: (span: DayTimeSpan<Meta>) => boolean;
  /** Lies under all others, and takes no room from them: in its fixed lane, if there are some. */
  isBackdrop?: (span: DayTimeSpan<Meta>, hasFixedLanes: boolean) => boolean;
  /** The order of blocks that overlap. */
  compare?: (one: DayTimeSpan<Meta>, other: DayTimeSpan<Meta>) => number;
  /** In points: what is drawn higher than its time takes that much room. */
  minHeight?: (span: DayTimeSpan<Meta>) => number;
  /** In points: stays free at the end of each day; as much as a hand needs, unless said. */
  createGutter?: number;
};

/** How the grid is zoomed; all of it in points a row. */
export type ZoomProps = {
  /** The stored height; 0 fits what is shown into the window. */
  cellHeight: number;
  minCellHeight: number;
  maxCellHeight: number;
  /** A pinch has ended. */
  onCellHeightChange?: (height: number) => void;
  /** The height at which all that is shown fits into the window. */
  onFitCellHeightChange?: (height: number) => void;
};

export type WeekViewProps<Meta = unknown> = {
  direction: 'ltr' | 'rtl';
  minutePrecision: number;
  page: CalendarPage<Meta>;
  /** With them the grid is swiped from page to page; undefined while they are read. */
  neighbours?: { previous?: CalendarPage<Meta>; next?: CalendarPage<Meta> };
  /** A swipe asks for the page after (1) or before (-1); the caller answers with another `page`. */
  onPageChange?: (delta: 1 | -1) => void;

  zoom: ZoomProps;
  /** Minutes after midnight; the whole day unless said. */
  visibleTimeRange?: { startMinute: number; endMinute: number };
  /** Hours and minutes; with them the day begins. */
  initialScrollTime?: readonly [number, number];
  /** Each new object scrolls there; to the top of the window where the day begins then. */
  scrollToTimeRequest?: { hours: number; minutes: number; isBeginning?: boolean } | null;

  concreteTimeComponent: ComponentType<ConcreteTimeProps<Meta>>;
  /** From which heights and widths a block shows more, rising: in between it isn't drawn anew. */
  blockSteps?: { heights: readonly number[]; widths: readonly number[] };
  laneRules?: LaneRules<Meta>;
  blockRules?: (span: DayTimeSpan<Meta>) => BlockRules;
  /** Stand on the chosen block, beside its handles. */
  blockActions?: (span: DayTimeSpan<Meta>) => readonly BlockAction[];
  /** What is spoken of a block in the column of that day, and found by the keyboard. */
  blockLabel: (span: DayTimeSpan<Meta>, day: Date) => string;
  /** Left out, a finger that presses a block gets its handles. */
  onBlockPress?: (span: DayTimeSpan<Meta>) => void;
  /** By the keyboard. */
  onBlockDelete?: (span: DayTimeSpan<Meta>) => void;
  /** A finger rested on it, or a mouse asked for its menu; `at` is where, in the window. */
  onBlockLongPress?: (span: DayTimeSpan<Meta>, at: { x: number; y: number }) => void;
  /** The new start; its day lies before the first column or after the last if it was dropped beyond the edge. */
  onTimeMove?: (id: string, start: DayTime, span: DayTimeSpan<Meta>) => void;
  onTimeResize?: (id: string, span: DayTimeSpan<Meta>, former: DayTimeSpan<Meta>) => void;
  transformResize?: (box: CellBox, edge: 'start' | 'end') => CellBox;

  /** Empty time that was selected; kept by the caller. Left out, nothing can be selected. */
  pendingCreationTimes?: readonly DayTimeSpan<Meta>[];
  onPendingCreationTimesChange?: (spans: readonly DayTimeSpan<Meta>[]) => void;
  /** Lets one stroke select the same hours of several days; each day then has a span of its own. */
  selectsSeveralDays?: boolean;
  pendingCreationComponent?: ComponentType<PendingCreationProps<Meta>>;

  /** Behind the blocks of a page. It fills the whole day, from midnight to midnight. */
  backgroundComponent?: ComponentType<BackgroundProps>;
  /** In front of those of the shown page; takes no presses but those on its own controls. */
  overlayComponent?: ComponentType;
  headerRowCell?: ComponentType<CellProps>;
  /** Takes the place of the former above each fixed lane. */
  laneHead?: ComponentType<LaneHeadProps>;
  allDayRowCell?: ComponentType<CellProps>;
  /** Of both rows together. */
  horizontalHeaderHeight: number;
  /** Beside the all-day row, over the hours, and as high as that row. */
  corner?: ReactNode;
  /** Above it, beside the heads. */
  headCorner?: ReactNode;
  /** Of the hours; no hours with 0. */
  verticalHeaderWidth: number;
  currentTime?: Date;
  testID?: string;
};

export type { Lane };
