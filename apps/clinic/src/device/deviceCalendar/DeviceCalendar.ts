/** An event as the device gives it: some give dates as texts, with the digits of the language in use. */
export type DeviceEvent = {
  id: string;
  calendarId: string;
  title: string | null;
  notes: string | null;
  startDate: Date | string;
  endDate: Date | string;
  allDay: boolean;
  /** Its calendar's. */
  color: string | null;
};

/** The calendars that the device's owner keeps on it. */
export type DeviceCalendar = {
  /** Whole days last from midnight to midnight in Greenwich, and not here. */
  allDayIsUtc: boolean;
  hasPermission: () => Promise<boolean>;
  askForPermission: () => Promise<boolean>;
  readEvents: (start: Date, end: Date) => Promise<DeviceEvent[]>;
};
