export type BackgroundTaskDefinition = {
  name: string;
  minimumIntervalInMinutes: number;
  /** True when it did what it could. */
  run: () => Promise<boolean>;
};

/** Work that the system has done from time to time while the application isn't on the screen. */
export type BackgroundTasks = {
  /** Must happen at each start: the system may start the application for a task alone. */
  define: (task: BackgroundTaskDefinition) => void;
  isRegistered: (task: BackgroundTaskDefinition) => Promise<boolean>;
  register: (task: BackgroundTaskDefinition) => Promise<void>;
  unregister: (task: BackgroundTaskDefinition) => Promise<void>;
  /** Has the system do all of it at once, to test it. Released applications can't ask for that. */
  runNow?: () => Promise<{ answer: boolean; registeredCount: number }>;
};
