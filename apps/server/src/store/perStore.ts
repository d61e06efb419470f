import type { Store } from './store.ts';

/**
 * What a service keeps for each opened database: its own tables and prepared statements, made at the first use.
 * Have that at the start (see services.ts): within a transaction that is undone, the tables would go with it.
 */
export const perStore = <T>(make: (store: Store) => T): ((store: Store) => T) => {
  const made = new WeakMap<Store, T>();
  return (store) => {
    const known = made.get(store);
    if (known !== undefined) return known;
    const fresh = make(store);
    made.set(store, fresh);
    return fresh;
  };
};
