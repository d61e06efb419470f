import type { Prayer } from '@quorvelane/prayer-times/core';

export type PrayerKind = Exclude<Prayer, 'sunrise'> | 'jumuah';

/** The time that a prayer takes of the day, in epoch milliseconds. */
export type PrayerBlock = { kind: PrayerKind; startsAt: number; endsAt: number };

export const PRAYER_NAMES: Readonly<Record<PrayerKind, string>> = {
  fajr: 'الفجر',
  dhuhr: 'الظهر',
  jumuah: 'الجمعة',
  asr: 'العصر',
  maghrib: 'المغرب',
  isha: 'العشاء',
};
