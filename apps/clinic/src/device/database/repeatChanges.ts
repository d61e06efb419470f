import type { DBAdapter } from '@powersync/common';

/** On an idle device, a reading connection learns of a write within milliseconds; on a busy one, within seconds. */
const REPEAT_AFTER_MS = [500, 3000];

type Listener = (change: { tables: string[] }) => void;

/**
 * Prevents a race: each reading connection learns of a write on its own, perhaps later than the page learns that a
 * table has changed. A query that runs again at once would then return the old state, and keep it until the next
 * change. So changes are reported once more a little later. Queries whose rows are the same render nothing again.
 */
export const repeatChanges = (database: DBAdapter) => {
  const registerListener = database.registerListener.bind(database);
  const close = database.close.bind(database);
  const listeners = new Set<Listener>();
  const changed = new Set<string>();
  let timers: ReturnType<typeof setTimeout>[] = [];

  const repeat = () => {
    const tables = [...changed];
    for (const listener of [...listeners]) listener({ tables });
  };

  const stopRepeating = () => {
    for (const timer of timers) clearTimeout(timer);
  };

  registerListener({
    tablesUpdated: ({ tables }) => {
      for (const table of tables) changed.add(table);
      stopRepeating();
      timers = REPEAT_AFTER_MS.map((delay, index) =>
        setTimeout(() => {
          repeat();
          if (index === REPEAT_AFTER_MS.length - 1) changed.clear();
        }, delay),
      );
    },
  });

  database.close = () => {
    stopRepeating();
    return close();
  };
  database.registerListener = (listener) => {
    const { tablesUpdated } = listener;
    const stop = registerListener(listener);
    if (!tablesUpdated) return stop;
    listeners.add(tablesUpdated);
    return () => {
      listeners.delete(tablesUpdated);
      stop();
    };
  };
};
