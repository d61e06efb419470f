import { getCalendars } from 'expo-localization';

/** The IANA name of the device's time zone. */
export const readTimeZone = (): string | undefined => getCalendars()[0]?.timeZone ?? undefined;
