/*
 * Stacks the layers behind a page's blocks. Working hours come first, by doctor where the page has
 * fixed lanes and otherwise by date; the hour lines are drawn over them, and prayer times and
 * boundary labels over those. The labelled layer is split by date in both cases, and gets the
 * blocks of its column to find free room for text.
 */
import { useValue } from '@legendapp/state/react';
import { memo } from 'react';
import { View } from 'react-native';
import { useDayAxis, useFixedLanes, useGrid$ } from '#/components/calendar/calendarContext';
import { GridRules } from '#/components/calendar/cells/GridRules';
import { MINUTES_OF_DAY } from '#/components/calendar/dayTime';
import type { BackgroundProps } from '#/components/calendar/weekView.types';
import { textScalar$ } from '#/library/theme/scaling';
import type { DoctorLanes } from '../people/doctorLanes';
import { PrayerTimesColumn } from '../prayerTimes/PrayerTimesColumn';
import { DayColumnBackground } from './DayColumnBackground';
import { DayColumnLabels } from './DayColumnLabels';
import { LanesBackground } from './LanesBackground';

/** The background of a page, behind its blocks: working hours, prayer times, and the lines of the hours. */
export const GridBackground = memo(({ layout, gutter }: BackgroundProps) => {
  const lanes = useFixedLanes<DoctorLanes>();
  const { dates } = useDayAxis();
  const grid$ = useGrid$();
  // What the labels need to judge whether they fit. With 24 rows of 60 points, a minute is 1440 /
  // 1440 = 1 point high.
  const room = {
    width: useValue(grid$.cellWidth),
    minuteHeight: useValue(() => (grid$.cellHeight.get() * grid$.numRows.get()) / MINUTES_OF_DAY),
    textScale: useValue(textScalar$),
  };
  return (
    <>
      <View className="absolute inset-0 flex-row">
        {lanes ? (
          <LanesBackground lanes={lanes} gutter={gutter} />
        ) : (
          dates.map((date, column) => <DayColumnBackground key={date.getTime()} date={date} column={column} />)
        )}
      </View>
      <GridRules />
      <View className="absolute inset-0 flex-row">
        {dates.map((date, column) => (
          <View key={date.getTime()} className="flex-1 overflow-hidden">
            <PrayerTimesColumn date={date} column={column} {...room} blocks={layout[column]} />
            <DayColumnLabels date={date} {...room} blocks={layout[column]} />
          </View>
        ))}
      </View>
    </>
  );
});
