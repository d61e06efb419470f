export type System = 'android' | 'ios';

/** The global object of the phone's engine: what it has of the language, and whatever else is put there. */
export type PhoneGlobal = typeof globalThis & Record<string, unknown>;

/** How a phone's process is started. */
export type PhoneSettings = {
  system: System;
  /** The folder of all that the phone keeps; it outlives the process. */
  folder: string;
  bundle: string;
  /** All requests of the application go to this server, whatever their host is. */
  server: string;
  timeZone: string;
  hasNetwork: boolean;
  /** The link that opened the application; null if its icon did. */
  link: string | null;
};

/** What somebody answers where the phone's system asks. */
export type SystemAnswers = {
  /** The files that are picked or photographed. If there are none, the choice is cancelled. */
  picked: string[];
  /** What is pressed in a dialog of the system, by its text. */
  button: string;
};
