import type { Store } from './store.ts';

/**
 * A service for each opened database, with its prepared statements, made at the first use. One that writes as it is
 * made belongs to the start (see services.ts): the first use may be in a transaction that is rolled back.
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
