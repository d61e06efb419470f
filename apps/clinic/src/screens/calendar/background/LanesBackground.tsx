/*
 * Draws one equal strip for each lane key, in the order of the keys, and leaves the gutter free at
 * the end. A doctor who is away all day gets stripes over the whole strip; for others the hours
 * outside their working periods are marked, converted from minutes to grid rows.
 */
import { useValue } from '@legendapp/state/react';
import { memo } from 'react';
import { View } from 'react-native';
import { useGrid$ } from '#/components/calendar/calendarContext';
import { MINUTES_OF_DAY } from '#/components/calendar/dayTime';
import { DiagonalStripes } from '#/components/DiagonalStripes';
import { useGetAccessibleColors } from '#/components/useGetAccessibleColors';
import { NonWorkingColumn } from '#/records/schedules/NonWorkingColumn';
import { nonWorkingRowRanges } from '#/records/schedules/nonWorkingRowRanges';
import type { DoctorLanes } from '../people/doctorLanes';
import type { DoctorOfDay } from '../people/doctorsOfDay';

/** Whether a doctor is absent all day. Such an absence is in the all-day row, and has no block among the hours. */
const isAway = ({ busy }: DoctorOfDay) => busy.some(([start, end]) => start === 0 && end >= MINUTES_OF_DAY - 1);

/** Each doctor's working hours, behind their lane. */
export const LanesBackground = memo(({ lanes: { keys, doctors }, gutter }: { lanes: DoctorLanes; gutter: number }) => {
  const numRows = useValue(useGrid$().numRows);
  const { background, removeBackground } = useGetAccessibleColors()(null);
  return (
    <View className="flex-1 flex-row" style={{ paddingEnd: gutter }}>
      {keys.map((key) => {
        // A key may have no doctor. Then periods stays undefined and the strip gets no marked
        // ranges, unlike a doctor whose list of periods is empty, which still goes through
        // nonWorkingRowRanges.
        const doctor = doctors.get(key);
        const periods = doctor?.works.map(([start, end]) => ({ start, end }));
        return (
          <View key={key} className="flex-1 border-outline-200 border-e">
            {doctor && isAway(doctor) ? (
              <DiagonalStripes base={background} accent={removeBackground} />
            ) : (
              <NonWorkingColumn
                nonWorkingRanges={periods ? nonWorkingRowRanges(periods, numRows) : []}
                numRows={numRows}
                testID={`lane-bg-${key}`}
              />
            )}
          </View>
        );
      })}
    </View>
  );
});
