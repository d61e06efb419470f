import type { BackgroundTasks } from './BackgroundTasks';

export type { BackgroundTaskDefinition } from './BackgroundTasks';

/** A closed page does nothing. */
export const backgroundTasks: BackgroundTasks | undefined = undefined;
