/*
 * Draws a dashed line across a day's column for each prayer, with its name and time where there is
 * room. The place comes from `prayerTimesLocation$`, so setting it redraws the column even though
 * `memo` sees the same props. Lines and labels are both placed by wall-clock minute out of a full
 * day.
 */
import { useValue } from '@legendapp/state/react';
import { memo } from 'react';
import { View } from 'react-native';
import { dayPercent } from '#/components/calendar/cells';
import { LinesAcross } from '#/components/calendar/cells/LinesAcross';
import { MINUTES_OF_DAY } from '#/components/calendar/dayTime';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { type DayRoom, isLegible } from '../background/isLegible';
import { prayerTimesLocation$ } from './calendarPrayers';
import { prayerLinesOf } from './prayerLines';

type Props = DayRoom & { date: Date; column: number };

/** The prayer times of a day, as lines across its column. */
export const PrayerTimesColumn = memo(({ date, column, ...room }: Props) => {
  const location = useValue(prayerTimesLocation$);
  const { hourMinuteFormatter } = useLocale();
  // No place means that prayer times are off.
  if (!location) return null;
  const lines = prayerLinesOf(location, date);
  return (
    <>
      <LinesAcross
        places={lines.map(({ minute }) => minute)}
        whole={MINUTES_OF_DAY}
        className="border-primary-400 border-dashed"
      />
      {lines.map(({ kind, label, startsAt, minute }) => {
        // The text is needed before it is drawn, because `isLegible` decides by it whether the
        // label fits. A label that doesn't fit is left out, but its line stays.
        const text = `${label} ${hourMinuteFormatter.format(startsAt)}`;
        return (
          <View
            key={startsAt}
            testID={`week-view-prayer-c${column}-${kind}`}
            className="absolute end-1 pt-px"
            style={{ top: dayPercent(minute, MINUTES_OF_DAY) }}
          >
            {isLegible(text, minute, room) && (
              <Text className="text-primary-700 text-xs web:whitespace-nowrap">{text}</Text>
            )}
          </View>
        );
      })}
    </>
  );
});
