/** How the device writes times and dates. */
export type Calendar = {
  /** The IANA name of its time zone. */
  timeZone: string | null;
  /** Null when the device doesn't say. */
  hourCycle: 'h23' | 'h12' | null;
  /** The country that its owner has set, as two letters. */
  region: string | null;
  /** The language tag of its first language. */
  locale: string;
};
