/*
 * Passes on only the `granted` flag of expo-calendar's answers; Android has a variant of its own
 * beside this one.
 */
import { getCalendarPermissions, requestCalendarPermissions } from 'expo-calendar';
import type { DeviceCalendar } from './DeviceCalendar';

export const permission: Pick<DeviceCalendar, 'hasPermission' | 'askForPermission'> = {
  hasPermission: async () => (await getCalendarPermissions()).granted,
  askForPermission: async () => (await requestCalendarPermissions()).granted,
};
