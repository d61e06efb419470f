import { useValue } from '@legendapp/state/react';
import { VERTICAL_HEADER_WIDTH } from '#/components/calendar/cells/gridLook';
import { deviceColumnDefault, resolveCalendarColumns } from '#/components/calendar/zoom/columnChoices';
import { calendarColumnsPreference$ } from '#/components/calendar/zoom/zoomSettings';
import { useIsMobile, useIsTouch, useViewport } from '#/components/viewport';
import { autoColumnCount, type Crowd, VISIT_WIDTH } from '../crowd/crowd';

type Options = {
  /** The calendar's width, in points. */
  width: number;
  /** How full the filtered calendar usually is. */
  crowd: Crowd;
};

/** The number of days that the calendar shows, and the user's choice of it. */
export const useCalendarColumns = ({ width, crowd }: Options) => {
  const window = useViewport();
  const isTouch = useIsTouch();
  const isMobile = useIsMobile();
  const room = width - VERTICAL_HEADER_WIDTH;
  const columns = resolveCalendarColumns(useValue(calendarColumnsPreference$), autoColumnCount(room, crowd), room);
  const numColumns = deviceColumnDefault(columns, { isTouch, windowWidth: window.width, windowHeight: window.height });
  const isChosen = columns.source === 'own' && !columns.isAuto;
  /** Whether a phone is too narrow even for a single day, in which each doctor has a lane. */
  const isTooNarrow = isMobile && room < crowd.doctors * VISIT_WIDTH;
  return {
    columns,
    numColumns,
    isTooNarrow,
    /** Such a phone shows a list, unless the user has chosen a number of days. */
    isList: isTooNarrow && !isChosen,
  };
};
