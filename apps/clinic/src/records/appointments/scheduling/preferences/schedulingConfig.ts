import { type Observable, observable } from '@legendapp/state';
import { effectiveUserId$ } from '#/library/session/state';
import { userSetting$ } from '#/library/storage/userSetting';
import { defaultSchedulingConfig, type SchedulingConfig } from '../schedulingConfig';

/** Whether prayer times are kept free: the one choice of what is taken into account that outlives the application. */
export const considerPrayerTimes$ = userSetting$('scheduling.considerPrayerTimes', false);

const initialConfig = (): SchedulingConfig => {
  const config = defaultSchedulingConfig();
  return { ...config, considerations: { ...config.considerations, prayerTimes: considerPrayerTimes$.peek() } };
};

/** By what times are suggested now. Whoever signs in next on this device begins anew. */
export const schedulingConfig$ = observable(() => {
  effectiveUserId$.get();
  return initialConfig();
}) as unknown as Observable<SchedulingConfig>;
