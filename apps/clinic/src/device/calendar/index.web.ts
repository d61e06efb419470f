/** The IANA name of the device's time zone. */
export const readTimeZone = (): string | undefined => Intl.DateTimeFormat().resolvedOptions().timeZone;
