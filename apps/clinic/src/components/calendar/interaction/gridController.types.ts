import type { GridState } from '../calendarState';
import type { CellBox, GridCell } from '../cells';
import type { DayTime, DayTimeSpan } from '../dayTime';
import type { FixedLanes, PageLayout } from '../pageLayout';
import type { BlockRules, LaneRules } from '../weekView.types';

/** The grid at this moment, also during a pinch. It is read at each movement of a pointer, so it must be cheap. */
export type GridGeometry = GridState & {
  direction: 'ltr' | 'rtl';
  minutePrecision: number;
  /** How far the grid is scrolled, also right after `scrollTo`. */
  scrollY: number;
  viewportWidth: number;
  viewportHeight: number;
  /** `slot` is the number of the shown page, `getPagesAt` the position of the pages, which differs while they glide. */
  slot: number;
  getPagesAt: () => number;
  /** The blocks of the shown page. */
  layout: PageLayout;
  lanes?: FixedLanes;
} & Pick<LaneRules, 'minHeight' | 'createGutter'>;

/** What pointers and keys can do to the grid. A missing action can't be done. */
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
  /** Ends a pending creation; false if there was none. The tap that does so does nothing else. */
  dismissPending?: () => boolean;
  scrollTo: (y: number) => void;
  /** Turns pages; missing where there is only one. */
  swipe?: (distance: number) => void;
  release?: (velocity: number) => void;
  /** Sets the height of the rows; what lies at `focalY` stays there. */
  zoomTo: (cellHeight: number, focalY: number) => void;
  zoomEnd: () => void;
};
