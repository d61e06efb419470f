/*
 * Renders the menu's checkbox for prayer times with one line of text below it. The checkbox writes
 * straight to the shared setting, while the status and failure passed in decide the text: a
 * failure replaces the hint with an error and a retry button.
 */
import { useValue } from '@legendapp/state/react';
import { View } from 'react-native';
import { Checkbox } from '#/components/Checkbox';
import { Text } from '#/components/Text';
import type { ClinicPrayerTimes, ClinicPrayerTimesStatus } from '#/records/schedules/prayerTimes/useClinicPrayerTimes';
import { showPrayerTimes$ } from '../prayerTimes/calendarPrayers';
import { PrayerTimesDownloadError } from './PrayerTimesDownloadError';

/**
 * Loading has no text because nothing is rendered then; the type demands one for every other
 * status.
 */
const hints: Record<Exclude<ClinicPrayerTimesStatus, 'loading'>, string> = {
  ready: 'حسب موقع العيادة',
  not_downloaded: 'حسب موقع العيادة',
  unknown_location: 'موقع العيادة غير محدد',
  downloading: 'جارٍ تنزيل أوقات الصلاة…',
};

export type PrayerTimesRow = Pick<ClinicPrayerTimes, 'status' | 'failure'>;

/** Toggles prayer times in the calendar, and explains where they come from or why they are missing. */
export function PrayerTimesOption({ status, failure }: PrayerTimesRow) {
  // The hook must run before the early return, so that the order of hooks stays the same once
  // loading ends.
  const isShown = useValue(showPrayerTimes$);
  if (status === 'loading') return null;
  return (
    <View>
      <Checkbox
        label="إظهار أوقات الصلاة"
        isChecked={isShown}
        onChange={(isWanted) => showPrayerTimes$.set(isWanted)}
        testID="calendar-show-prayer-times"
      />
      {failure ? (
        <View className="ps-7 pb-2">
          <PrayerTimesDownloadError {...failure} />
        </View>
      ) : (
        // The hint overlaps the checkbox's touch area.
        <View pointerEvents="none" className="-mt-2 ps-7 pb-2">
          <Text className="text-typography-500 text-xs" testID="calendar-show-prayer-times-hint">
            {hints[status]}
          </Text>
        </View>
      )}
    </View>
  );
}
