import type { Store } from './store.ts';

/**
 * A service for each opened database, with its own tables and prepared statements. It is made at the first use, which
 * should be at the start (see services.ts): tables that are created within a transaction disappear when that is rolled
 * back.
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
