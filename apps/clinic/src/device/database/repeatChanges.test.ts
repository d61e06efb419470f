/*
 * Checks that changes are reported again after a while, to those who still listen and until the
 * database is closed. Fake timers run the repeats, and `row` changes between the first report and
 * the repeat, as on a connection that learns of a write late.
 */
import type { DBAdapter, DBAdapterListener } from '@powersync/common';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { repeatChanges } from './repeatChanges';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

it('reports changes again for queries whose connection had not heard of them, until the database is closed', () => {
  const listeners = new Set<Partial<DBAdapterListener>>();
  const database = {
    close: () => {},
    registerListener: (listener: Partial<DBAdapterListener>) => {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
  };
  // Replaces `registerListener` and `close`, so the screens have to register after it to get the
  // repeats.
  repeatChanges(database as unknown as DBAdapter);
  const change = (table: string) => {
    for (const listener of listeners) listener.tablesUpdated?.({ tables: [table] });
  };

  // The row that the connection holds, and what two screens show of it; one of them is left soon.
  let row = 'before';
  const shown = { open: '', left: '' };
  const told: string[][] = [];
  database.registerListener({
    tablesUpdated: ({ tables }) => {
      told.push(tables);
      shown.open = row;
    },
  });
  const leave = database.registerListener({ tablesUpdated: () => (shown.left = row) });

  change('patients');
  change('visits');
  leave();
  row = 'after';
  expect(shown).toEqual({ open: 'before', left: 'before' });
  vi.runAllTimers();
  expect(shown).toEqual({ open: 'after', left: 'before' });
  // The second change started the timers anew but kept the first table, so one repeat names both.
  expect(told.at(-1)).toEqual(['patients', 'visits']);

  // Nobody can read a closed database.
  change('patients');
  const before = told.length;
  // The change above has set new timers, which closing must clear before they fire.
  database.close();
  vi.runAllTimers();
  expect(told).toHaveLength(before);
});
