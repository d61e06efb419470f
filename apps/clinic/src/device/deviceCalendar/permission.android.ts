import { PermissionsAndroid } from 'react-native';
import type { DeviceCalendar } from './DeviceCalendar';

const { READ_CALENDAR } = PermissionsAndroid.PERMISSIONS;

/** The library would also ask whether it may write, for which the application has no right: the answer is always no. */
export const permission: Pick<DeviceCalendar, 'hasPermission' | 'askForPermission'> = {
  hasPermission: () => PermissionsAndroid.check(READ_CALENDAR),
  askForPermission: async () => (await PermissionsAndroid.request(READ_CALENDAR)) === 'granted',
};
