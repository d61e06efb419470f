import type { Enum } from '@quorvelane/domain/enums';

/** `from` and `to` are minutes from midnight. */
type Weekly = { title: string; weekday: Enum<'day_of_week'>; from: number; to: number };
/** Counted from the day on which the account is linked. */
type WholeDays = { title: string; day: number; days: number };

export type TestCalendar = {
  name: string;
  color: string;
  weekly?: readonly Weekly[];
  wholeDays?: readonly WholeDays[];
};

type TestCalendars = {
  calendars: readonly TestCalendar[];
  /** The first consent is withdrawn soon, as a person can do on Google's own pages. */
  losesConsent?: true;
};

const hour = 60;

/** By test identity, what its calendars with Google hold; the first of them is the main one. */
export const testCalendars: Readonly<Record<string, TestCalendars>> = {
  'google-owner': {
    calendars: [
      {
        name: 'رنا الحلبي',
        color: '#3b82f6',
        weekly: [
          { title: 'موعد مع المحاسب', weekday: 'sunday', from: 13 * hour, to: 14 * hour },
          { title: 'اجتماع النقابة', weekday: 'wednesday', from: 17 * hour, to: 18.5 * hour },
        ],
        wholeDays: [{ title: 'مؤتمر طب الأسنان', day: 9, days: 2 }],
      },
      {
        name: 'العائلة',
        color: '#10b981',
        weekly: [{ title: 'درس السباحة', weekday: 'tuesday', from: 16 * hour, to: 17 * hour }],
        wholeDays: [{ title: 'عيد ميلاد سلمى', day: 3, days: 1 }],
      },
    ],
  },
  'google-layla': {
    calendars: [
      {
        name: 'ليلى نصّار',
        color: '#f59e0b',
        weekly: [{ title: 'النادي الرياضي', weekday: 'monday', from: 8 * hour, to: 9 * hour }],
      },
    ],
  },
  'google-yousef': {
    calendars: [
      {
        name: 'يوسف القباني',
        color: '#8b5cf6',
        weekly: [{ title: 'دورة اللغة الألمانية', weekday: 'monday', from: 13 * hour, to: 14.5 * hour }],
      },
    ],
    losesConsent: true,
  },
};
