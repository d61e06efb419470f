import { type Observable, observable } from '@legendapp/state';
import { effectiveUserId$ } from '#/library/session/state';
import { userSetting$ } from '#/library/storage/userSetting';
import { defaultSchedulingConfig, type SchedulingConfig } from '../schedulingConfig';

/** Whether prayer times are kept free. Unlike most considerations, this choice is stored on the device. */
export const considerPrayerTimes$ = userSetting$('scheduling.considerPrayerTimes', false);
/** Whether events in the doctor's external calendars are kept free; stored, too. */
export const considerExternalEvents$ = userSetting$('scheduling.considerExternalEvents', true);

const initialConfig = (): SchedulingConfig => {
  const config = defaultSchedulingConfig();
  const stored = { prayerTimes: considerPrayerTimes$.peek(), externalEvents: considerExternalEvents$.peek() };
  return { ...config, considerations: { ...config.considerations, ...stored } };
};

/** The options by which times are suggested. They are reset when another user signs in. */
export const schedulingConfig$ = observable(() => {
  effectiveUserId$.get();
  return initialConfig();
}) as unknown as Observable<SchedulingConfig>;
