import type { GridState } from '../calendarState';
import type { CellBox, GridCell } from '../cells';
import type { DayTime, DayTimeSpan } from '../dayTime';
import type { FixedLanes, PageLayout } from '../pageLayout';
import type { BlockRules, LaneRules } from '../weekView.types';

/** The grid as it is at this moment, also in the middle of a pinch: asked for at each movement, so it must cost nothing. */
export type GridGeometry = GridState & {
  direction: 'ltr' | 'rtl';
  minutePrecision: number;
  /** How far it is scrolled, also right after `scrollTo`, and how much of it is seen. */
  scrollY: number;
  viewportWidth: number;
  viewportHeight: number;
  /** The number of the shown page, and the one at which the pages stand: they differ while these glide. */
  slot: number;
  getPagesAt: () => number;
  /** The shown page. */
  layout: PageLayout;
  lanes?: FixedLanes;
} & Pick<LaneRules, 'minHeight' | 'createGutter'>;

/** What the hands of the user do to the grid. What is left out can't be done. */
export type GridActions = {
  blockRules: (span: DayTimeSpan) => BlockRules;
  onBlockPress?: (span: DayTimeSpan) => void;
  onBlockDelete?: (span: DayTimeSpan) => void;
  onBlockLongPress?: (span: DayTimeSpan, at: { x: number; y: number }) => void;
  onTimeMove?: (id: string, start: DayTime, span: DayTimeSpan) => void;
  onTimeResize?: (id: string, span: DayTimeSpan, former: DayTimeSpan) => void;
  transformResize?: (box: CellBox, edge: 'start' | 'end') => CellBox;
  /** Empty cells, dragged over (`isDrawn`) or tapped. */
  onSelect?: (cells: readonly GridCell[], isDrawn: boolean) => void;
  selectsSeveralDays?: boolean;
  /** Whether something that was begun there waits for an answer; a tap beside it only ends that. */
  dismissPending?: () => boolean;
  scrollTo: (y: number) => void;
  /** Turns pages; left out where there are none. */
  swipe?: (distance: number) => void;
  release?: (velocity: number) => void;
  /** A new height of the rows, while what was under the fingers stays there. */
  zoomTo: (cellHeight: number, focalY: number) => void;
  zoomEnd: () => void;
};
