import { useValue } from '@legendapp/state/react';
import { VERTICAL_HEADER_WIDTH } from '#/components/calendar/cells/gridLook';
import { deviceColumnDefault, resolveCalendarColumns } from '#/components/calendar/zoom/columnChoices';
import { calendarColumnsPreference$ } from '#/components/calendar/zoom/zoomSettings';
import { useIsMobile, useIsTouch, useViewport } from '#/components/viewport';
import { autoColumnCount, type Crowd, VISIT_WIDTH } from '../crowd/crowd';

type Options = {
  /** How wide the calendar is. */
  width: number;
  /** Of what it shows. */
  crowd: Crowd;
};

/** How many days the calendar shows, and what the user chose of it. */
export const useCalendarColumns = ({ width, crowd }: Options) => {
  const window = useViewport();
  const isTouch = useIsTouch();
  const isMobile = useIsMobile();
  const room = width - VERTICAL_HEADER_WIDTH;
  const columns = resolveCalendarColumns(useValue(calendarColumnsPreference$), autoColumnCount(room, crowd), room);
  const numColumns = deviceColumnDefault(columns, { isTouch, windowWidth: window.width, windowHeight: window.height });
  const isChosen = columns.source === 'own' && !columns.isAuto;
  return {
    columns,
    numColumns,
    /** A phone's single day, in which each doctor has a lane, has no room for names either: a list has. */
    isTooNarrow: isMobile && !isChosen && room < crowd.doctors * VISIT_WIDTH,
  };
};
