export type System = 'android' | 'ios';

/** The global object of the phone's engine: what it has of the language, and whatever else is put there. */
export type PhoneGlobal = typeof globalThis & Record<string, unknown>;

/** How a phone's process is started. */
export type PhoneSettings = {
  system: System;
  /** What it keeps lies here, and outlives the process. */
  folder: string;
  bundle: string;
  /** Whatever the application looks for in the internet, it finds there. */
  server: string;
  timeZone: string;
  hasNetwork: boolean;
  /** By which the application was opened; null if by its icon. */
  link: string | null;
};

/** What its system answers when it is asked for something. */
export type SystemAnswers = {
  /** Files that somebody picks or takes with the camera; none: they think better of it. */
  picked: string[];
  /** What is pressed in a dialog of the system, by its text. */
  button: string;
};
