import { type Observable, observable } from '@legendapp/state';
import { effectiveUserId$ } from '#/library/session/state';
import { userSetting$ } from '#/library/storage/userSetting';
import { defaultSchedulingConfig, type SchedulingConfig } from '../schedulingConfig';

/** Whether prayer times are kept free. Unlike the other considerations, this choice is stored on the device. */
export const considerPrayerTimes$ = userSetting$('scheduling.considerPrayerTimes', false);

const initialConfig = (): SchedulingConfig => {
  const config = defaultSchedulingConfig();
  return { ...config, considerations: { ...config.considerations, prayerTimes: considerPrayerTimes$.peek() } };
};

/** The options by which times are suggested. They are reset when another user signs in. */
export const schedulingConfig$ = observable(() => {
  effectiveUserId$.get();
  return initialConfig();
}) as unknown as Observable<SchedulingConfig>;
