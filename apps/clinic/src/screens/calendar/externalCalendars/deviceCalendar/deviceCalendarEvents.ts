import { toWesternDigits } from '@quorvelane/domain/arabic';
import { deviceCalendar } from '#/device/deviceCalendar';
import { createLogger } from '#/library/logging/createLogger';
import type { DeviceCalendarEvent } from '#/records/appointments/block/calendarItem';

const logger = createLogger('deviceCalendar');

const device = deviceCalendar === 'unsupported' ? undefined : deviceCalendar;
export const isDeviceCalendarSupported = device !== undefined;
/** How this device stores all-day events. */
export const deviceDays = { allDayIsUtc: device?.allDayIsUtc ?? true };

/** Returns `otherwise` if reading fails, so that the clinic's own calendar still works. */
const readOr = async <Value>(otherwise: Value, failure: string, read: () => Promise<Value> | undefined) => {
  try {
    return (await read()) ?? otherwise;
  } catch (error) {
    logger.error(failure, error);
    return otherwise;
  }
};

export const hasDeviceCalendarPermission = () =>
  readOr(false, 'Failed to read calendar permission', () => device?.hasPermission());

export const requestDeviceCalendarPermission = () =>
  readOr(false, 'Failed to request calendar permission', () => device?.askForPermission());

/** Converts a date from the device, which writes it in the digits of its language; `Date` parses only western ones. */
export const normalizeDeviceDate = (date: Date | string): Date =>
  typeof date === 'string' ? new Date(toWesternDigits(date)) : date;

/** The events of the device's calendars between two moments; none without permission. */
export const getDeviceCalendarEvents = async (start: Date, end: Date): Promise<DeviceCalendarEvent[]> => {
  if (!(await hasDeviceCalendarPermission())) return [];
  const events = await readOr([], 'Failed to read device calendar events', () => device?.readEvents(start, end));
  return events.map((event) => {
    const startDate = normalizeDeviceDate(event.startDate);
    // All occurrences of a recurring event have the same id.
    const id = `${event.id}-${startDate.getTime()}`;
    return { ...event, id, startDate, endDate: normalizeDeviceDate(event.endDate) };
  });
};
