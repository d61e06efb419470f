import { useMemo } from 'react';
import { View } from 'react-native';
import { useIsMobile } from '../../../components/viewport';
import { useOrganization } from '../../../library/user/organizationContext';
import { mergeClasses } from '../../../utils/mergeClasses';
import { CustomDatePicker } from '../dateBar/CustomDatePicker';
import { usePublishCalendarState } from '../state/usePublishCalendarState';
import { usePublishWorkSchedule } from '../workHours/usePublishWorkSchedule';
import { CalendarGrid } from './CalendarGrid';
import { useCalendarWindow } from './useCalendarWindow';

export function Calendar() {
  const isMobile = useIsMobile();
  const { organizationId } = useOrganization();
  usePublishCalendarState();
  const { ready } = usePublishWorkSchedule(organizationId, null);
  const { axis, isWeekWindow, goToDate, goToToday, turn } = useCalendarWindow({
    canHideDays: true,
    isScheduleReady: ready,
  });
  const page = useMemo(() => ({ axis, spans: [] }), [axis]);
  return (
    <>
      <View
        className={mergeClasses(
          'flex-row flex-wrap items-center gap-2 px-4 py-2.5',
          isMobile && 'z-10 bg-background-0 shadow-sm',
        )}
      >
        <CustomDatePicker
          numColumns={axis.numColumns}
          startDate={axis.rangeStart}
          endDate={axis.rangeEnd}
          previous={() => turn(-1)}
          next={() => turn(1)}
          current={goToToday}
          goToDate={goToDate}
          isWeekWindow={isWeekWindow}
        />
      </View>
      <CalendarGrid page={page} onPageChange={turn} />
    </>
  );
}
