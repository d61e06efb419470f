import type { DeviceCalendar } from './DeviceCalendar';

export type { DeviceEvent } from './DeviceCalendar';

/** No browser lets a page read the device's calendars. */
export const deviceCalendar = 'unsupported' as DeviceCalendar | 'unsupported';
