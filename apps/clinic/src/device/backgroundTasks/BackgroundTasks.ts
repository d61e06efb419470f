export type BackgroundTaskDefinition = {
  name: string;
  minimumIntervalInMinutes: number;
  /** Resolves with false when it failed. */
  run: () => Promise<boolean>;
};

/** Work for which the system wakes the application from time to time while it isn't on the screen. */
export type BackgroundTasks = {
  /** Must happen at each start: the system may start the application for a task alone. */
  define: (task: BackgroundTaskDefinition) => void;
  isRegistered: (task: BackgroundTaskDefinition) => Promise<boolean>;
  register: (task: BackgroundTaskDefinition) => Promise<void>;
  unregister: (task: BackgroundTaskDefinition) => Promise<void>;
  /** Has the system run all registered tasks at once, to test them. Absent in released applications. */
  runNow?: () => Promise<{ answer: boolean; registeredCount: number }>;
};
