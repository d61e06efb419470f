/*
 * Turns the clinic's periods in the form into shaded ranges of grid rows, one column for each day.
 * Because it reads the form and not the stored hours, unsaved edits of the clinic's week show up
 * behind its members as well.
 */
import { useValue } from '@legendapp/state/react';
import { useMemo } from 'react';
import { View } from 'react-native';
import { useGrid$ } from '#/components/calendar/calendarContext';
import { GridRules } from '#/components/calendar/cells/GridRules';
import { NonWorkingColumn } from '#/records/schedules/NonWorkingColumn';
import { nonWorkingRowRanges } from '#/records/schedules/nonWorkingRowRanges';
import { periodsOf } from '#/records/schedules/week/daySegments';
import { DAY_ORDER } from '#/records/schedules/week/scheduleWeek';
import { useSubjects } from './useSubjects';

/** The background of a member's hours: darker where the clinic is closed, by the hours that the form holds. */
export function ClinicHours() {
  const numRows = useValue(useGrid$().numRows);
  const days = useSubjects().find(({ memberId }) => memberId === null)?.days;
  // Recomputed when the days or the number of rows change. Opening hours from 09:00 to 17:00 leave
  // two ranges: the first 9/24 of the column and the last 7/24.
  const closed = useMemo(
    () => (days ?? []).map(({ segments }) => nonWorkingRowRanges(periodsOf(segments), numRows)),
    [days, numRows],
  );
  return (
    <>
      <View className="absolute inset-0 flex-row">
        {closed.map((ranges, column) => (
          <NonWorkingColumn
            key={DAY_ORDER[column]}
            nonWorkingRanges={ranges}
            numRows={numRows}
            testID={`clinic-hours-c${column}`}
          />
        ))}
      </View>
      <GridRules />
    </>
  );
}
