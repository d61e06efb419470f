import { BackgroundTaskResult, registerTaskAsync, unregisterTaskAsync } from 'expo-background-task';
import { defineTask, isTaskRegisteredAsync } from 'expo-task-manager';
import type { BackgroundTasks } from './BackgroundTasks';

export type { BackgroundTaskDefinition } from './BackgroundTasks';

export const backgroundTasks: BackgroundTasks | undefined = {
  define: ({ name, run }) =>
    defineTask(name, async () => ((await run()) ? BackgroundTaskResult.Success : BackgroundTaskResult.Failed)),
  isRegistered: ({ name }) => isTaskRegisteredAsync(name),
  register: ({ name, minimumIntervalInMinutes }) =>
    registerTaskAsync(name, { minimumInterval: minimumIntervalInMinutes }),
  unregister: ({ name }) => unregisterTaskAsync(name),
};
