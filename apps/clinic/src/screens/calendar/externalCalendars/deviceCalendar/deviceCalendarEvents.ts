import { toWesternDigits } from '@quorvelane/domain/arabic';
import { deviceCalendar } from '#/device/deviceCalendar';
import { createLogger } from '#/library/logging/createLogger';
import type { DeviceCalendarEvent } from '#/records/appointments/block/calendarItem';

const logger = createLogger('deviceCalendar');

const device = deviceCalendar === 'unsupported' ? undefined : deviceCalendar;
export const isDeviceCalendarSupported = device !== undefined;
/** How this device writes whole days. */
export const deviceDays = { allDayIsUtc: device?.allDayIsUtc ?? true };

/** What can't be read counts as nothing: the clinic's own calendar goes on without it. */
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

/** Devices write dates with the digits of their language, which no date understands. */
export const normalizeDeviceDate = (date: Date | string): Date =>
  typeof date === 'string' ? new Date(toWesternDigits(date)) : date;

/** What the device's owner has planned between two moments, as far as the application may know. */
export const getDeviceCalendarEvents = async (start: Date, end: Date): Promise<DeviceCalendarEvent[]> => {
  if (!(await hasDeviceCalendarPermission())) return [];
  const events = await readOr([], 'Failed to read device calendar events', () => device?.readEvents(start, end));
  return events.map((event) => {
    const startDate = normalizeDeviceDate(event.startDate);
    // All days of an event that comes again have one id.
    const id = `${event.id}-${startDate.getTime()}`;
    return { ...event, id, startDate, endDate: normalizeDeviceDate(event.endDate) };
  });
};
