/*
 * Builds the list of considerations from which the settings and the form's summary can draw.
 * Feature flags and the clinic's location decide which entries exist; whether an entry is switched
 * on is stored elsewhere, under the same `key`.
 */
import { useValue } from '@legendapp/state/react';
import { isPrayerTimesEnabled$, resolvePrayerTimesEnabled } from '#/library/flags/featureFlags';
import { useClinicPrayerLocation } from '#/records/schedules/prayerTimes/useClinicPrayerLocation';
import { useIsMemberSchedulesEnabled } from '#/records/schedules/week/useIsMemberSchedulesEnabled';
import type { SchedulingConsiderations } from '../scheduling/schedulingConfig';

export const CONSIDERED_TITLE = 'ما يؤخذ بالحسبان';

type Consideration = { key: keyof SchedulingConsiderations; label: string };

/** What suggestions can take into account in this clinic. */
export const useConsiderations = (): readonly Consideration[] => {
  const hasMemberSchedules = useIsMemberSchedulesEnabled();
  const hasPrayerTimes = resolvePrayerTimesEnabled(useValue(isPrayerTimesEnabled$));
  // Called even when prayer times are off, since hooks must run in the same order on each render;
  // the flag goes in as an argument.
  const location = useClinicPrayerLocation(hasPrayerTimes);
  // The order here is the order on screen. Prayer times need both the flag and a known location.
  return [
    { key: 'organizationSchedule', label: 'ساعات عمل العيادة' },
    ...(hasMemberSchedules
      ? ([
          { key: 'memberSchedule', label: 'دوام الطبيب' },
          { key: 'crossOrgCommitments', label: 'ارتباطات الطبيب خارج العيادة' },
        ] as const)
      : []),
    { key: 'patientAppointments', label: 'مواعيد المريض الأخرى' },
    { key: 'chairOccupancy', label: 'انشغال الكرسي' },
    { key: 'externalEvents', label: 'تقاويم الطبيب الخارجية' },
    ...(hasPrayerTimes && location?.known ? ([{ key: 'prayerTimes', label: 'أوقات الصلاة' }] as const) : []),
  ];
};
