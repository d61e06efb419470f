import { observable } from '@legendapp/state';

const openCount$ = observable(0);

/** Whether the system shows something of its own: a picker, its share sheet, a browser. */
export const isSystemSheetOpen$ = observable(() => openCount$.get() > 0);

/** Around each call that shows such a sheet and resolves when it has gone: an iPhone puts it beneath our own layers. */
export const aboveLayers = async <T>(show: () => Promise<T>): Promise<T> => {
  openCount$.set((count) => count + 1);
  try {
    return await show();
  } finally {
    openCount$.set((count) => count - 1);
  }
};
