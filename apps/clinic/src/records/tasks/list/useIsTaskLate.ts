import { useValue } from '@legendapp/state/react';
import { minute$ } from '#/library/locale/deviceLocale';
import { isTaskLate } from './taskDue';

/** Whether a task is late; also when it becomes so while it is shown. */
export const useIsTaskLate = (task: Parameters<typeof isTaskLate>[0]): boolean =>
  useValue(() => isTaskLate(task, new Date(minute$.get())));
