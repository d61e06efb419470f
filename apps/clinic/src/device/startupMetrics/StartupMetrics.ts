export type Mark = { name: string; startTime: number };

export type StartupMetrics = {
  mark(name: string): void;
  /** All marks of the timeline, in its order, those of the platform included. */
  marks(): readonly Mark[];
  /** Tells the operating system that the application is drawn whole; absent where it does not ask. */
  reportFullyDrawn?: () => Promise<boolean>;
};
