/** An event as the device gives it: some give dates as texts, with the digits of the language in use. */
export type DeviceEvent = {
  id: string;
  calendarId: string;
  title: string | null;
  notes: string | null;
  startDate: Date | string;
  endDate: Date | string;
  allDay: boolean;
  /** The colour of its calendar. */
  color: string | null;
};

/** The calendars that the device's owner keeps on it. */
export type DeviceCalendar = {
  /** Whether whole days last from midnight to midnight in UTC, and not in local time. */
  allDayIsUtc: boolean;
  hasPermission: () => Promise<boolean>;
  askForPermission: () => Promise<boolean>;
  readEvents: (start: Date, end: Date) => Promise<DeviceEvent[]>;
};
