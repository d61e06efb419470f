/*
 * Reads the events of the device's calendars through expo-calendar. The calendars come first,
 * since their ids select the events and their colours are joined to each event by its calendar's
 * id.
 */
import { EntityTypes, getCalendars, listEvents } from 'expo-calendar';
import { Platform } from 'react-native';
import type { DeviceCalendar } from './DeviceCalendar';
import { permission } from './permission';

export type { DeviceEvent } from './DeviceCalendar';

export const deviceCalendar: DeviceCalendar | 'unsupported' = {
  allDayIsUtc: Platform.OS !== 'ios',
  ...permission,
  readEvents: async (start, end) => {
    const calendars = await getCalendars(EntityTypes.EVENT);
    // Without calendars there are no ids to ask for, so the result is empty at once.
    if (calendars.length === 0) return [];
    const colors = new Map(calendars.map(({ id, color }) => [id, color ?? null]));
    const events = await listEvents([...colors.keys()], start, end);
    return events.map(({ id, calendarId, title, notes, startDate, endDate, allDay }) => ({
      id,
      calendarId,
      title: title ?? null,
      notes: notes ?? null,
      startDate,
      endDate,
      allDay: Boolean(allDay),
      color: colors.get(calendarId) ?? null,
    }));
  },
};
