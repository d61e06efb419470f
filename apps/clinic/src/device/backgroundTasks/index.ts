/*
 * Connects the task definitions to Expo: the task manager holds the code to run under a name, and
 * the background task module schedules that name.
 */
import {
  BackgroundTaskResult,
  registerTaskAsync,
  triggerTaskWorkerForTestingAsync,
  unregisterTaskAsync,
} from 'expo-background-task';
import { defineTask, getRegisteredTasksAsync, isTaskRegisteredAsync } from 'expo-task-manager';
import type { BackgroundTasks } from './BackgroundTasks';

export type { BackgroundTaskDefinition } from './BackgroundTasks';

export const backgroundTasks: BackgroundTasks | undefined = {
  // Turns the boolean of `run` into Expo's result: false becomes `Failed`. A rejection isn't
  // caught here.
  define: ({ name, run }) =>
    defineTask(name, async () => ((await run()) ? BackgroundTaskResult.Success : BackgroundTaskResult.Failed)),
  isRegistered: ({ name }) => isTaskRegisteredAsync(name),
  // Passes only the name, so `define` must have given it its code.
  register: ({ name, minimumIntervalInMinutes }) =>
    registerTaskAsync(name, { minimumInterval: minimumIntervalInMinutes }),
  unregister: ({ name }) => unregisterTaskAsync(name),
  runNow: __DEV__
    ? async () => ({
        answer: await triggerTaskWorkerForTestingAsync(),
        registeredCount: (await getRegisteredTasksAsync()).length,
      })
    : undefined,
};
