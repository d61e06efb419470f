import { runInOneTab } from '#/device/tabs';

const lockOf = (addingId: string) => `adding-${addingId}`;

/** What this tab is adding. A phone has no locks. */
const ownAddings = new Set<string>();

/** Adds files, and lets other tabs know for how long that goes on, however it ends. */
export const whileAdding = <T>(addingId: string, add: () => Promise<T>): Promise<T> =>
  new Promise((resolve, reject) => {
    // Without this, a tab that was suspended meanwhile would add the files once more.
    const over = new AbortController();
    ownAddings.add(addingId);
    const work = async () => {
      try {
        resolve(await add());
      } catch (error) {
        reject(error);
      }
      ownAddings.delete(addingId);
      over.abort();
    };
    void runInOneTab(lockOf(addingId), work, over.signal);
  });

/** Calls `onOver` once no tab is adding these files any more: what is still missing then was interrupted. */
export const onceAddingIsOver = (addingId: string, onOver: () => void, signal: AbortSignal): void => {
  if (!ownAddings.has(addingId)) void runInOneTab(lockOf(addingId), async () => onOver(), signal);
};
