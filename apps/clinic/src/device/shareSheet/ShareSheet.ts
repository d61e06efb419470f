export type ShareSheet = {
  /** Browsers on computers often have none. */
  isAvailable: boolean;
  /** Lets the user hand a text on to another application. Closed without one, it ends like any other time. */
  open(message: string, url?: string): Promise<void>;
};
