/*
 * Connects a watcher of rows to React, and reports loading while there is none.
 */
import { useSyncExternalStore } from 'react';
import type { RowsWatcher, WatchedRows } from './watchRows';

/**
 * A constant, because `useSyncExternalStore` takes a new object for a change.
 */
const NOTHING_YET: WatchedRows<never> = { rows: [], isLoading: true, hasFailed: false };
const subscribeToNothing = () => () => {};
const getNothing = () => NOTHING_YET;

export const useWatchedRows = <Row>(watcher: RowsWatcher<Row> | undefined): WatchedRows<Row> =>
  useSyncExternalStore(watcher?.subscribe ?? subscribeToNothing, watcher?.get ?? getNothing);
