/*
 * Plays successive runs of a server on a store in a temporary folder, and checks what the server
 * then concludes from the starts and operations that a device names. `run` opens and closes the
 * store once, so a chain of calls is a chain of restarts, with `keep` and `restore` putting an
 * earlier folder back in between. A start records the counter that the run before it left, so
 * expected numbers come from earlier runs, not from the one that asks.
 */
import { cpSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openStore, type Store } from '../store/store.ts';
import { serverStarts } from './serverStarts.ts';

let folder: string;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'quorvelane-starts-'));
});
afterEach(() => rmSync(folder, { recursive: true }));

type Starts = ReturnType<typeof serverStarts>;

/** A run of the server, up to this operation; returns its start, or what was asked of it. */
const run = <T = string>(
  operation: number,
  {
    crashes = false,
    isOld = false,
    ask,
  }: { crashes?: boolean; isOld?: boolean; ask?: (starts: Starts, store: Store) => T } = {},
): T => {
  const store = openStore(folder);
  const starts = serverStarts(store);
  const answer = ask ? ask(starts, store) : starts.current;
  // `serverStarts` has raised the counter to a number made from the clock, so it is set to a small
  // one here. That must follow `ask`, which may read the raised number, and precede `noteEnd`,
  // which records the counter.
  store.sqlite.exec(`
    delete from sqlite_sequence where name = 'sync_operations';
    insert into sqlite_sequence (name, seq) values ('sync_operations', ${operation});
  `);
  // Earlier builds signed nothing, and noted no end.
  if (isOld) store.sqlite.prepare('update server_starts set id = ?').run(`old ${operation}`);
  else if (!crashes) starts.noteEnd();
  store.close();
  return isOld ? (`old ${operation}` as T) : (answer as T);
};
const keep = () => cpSync(folder, `${folder}.copy`, { recursive: true });
/**
 * Uses up the copy, so each `restore` needs its own `keep`.
 */
const restore = () => {
  rmSync(folder, { recursive: true });
  cpSync(`${folder}.copy`, folder, { recursive: true });
  rmSync(`${folder}.copy`, { recursive: true });
};
/**
 * Asking is itself a run: it adds a start and an end, which later calls in the same test find in
 * the database.
 */
const gapOf = (known: string[], lastOperation: number) =>
  run(0, { ask: ({ findGap }) => findGap(known, lastOperation, 'session') });

it('finds where a restored database ends, by a run that it has never heard of', () => {
  const first = run(10);
  keep();
  const second = run(20);
  restore();
  expect(gapOf([second, first], 20)).toBe(10);
  // Without a start in common, nothing is known to be shared, so the gap begins at 0.
  expect(gapOf([second], 20)).toBe(0);
});

it('gives operations other numbers than a lost run did', () => {
  const lastNumber = (_: Starts, { sqlite }: Store) =>
    sqlite.prepare<[], number>("select seq from sqlite_sequence where name = 'sync_operations'").pluck().get();
  run(10);
  keep();
  const lost = run(20, { ask: lastNumber });
  restore();
  expect(run(20, { ask: lastNumber })).toBeGreaterThan(lost as number);
});

it('finds where a copy ends that was made while the server ran', () => {
  const first = run(10, { crashes: true });
  expect(gapOf([first], 15)).toBe(10);
});

it('finds where a restored database ends that only an earlier build had run with', () => {
  const first = run(10, { isOld: true });
  expect(gapOf([`old 20`, first], 20)).toBe(10);
});

it('takes no crash for a restore because of a device that has forgotten a run', () => {
  const first = run(10, { crashes: true });
  run(20, {
    crashes: true,
    ask: ({ noteMet }, { sqlite }) => {
      sqlite.pragma('foreign_keys = OFF');
      sqlite.exec(`
        insert into sessions (id, account_id, aal, amr, renewals, renewed_at, created_at)
        values ('session', 'rana', 'aal1', '[]', 0, 0, '')
      `);
      noteMet('session');
    },
  });
  // The session's note makes the second run the common one, and the next start recorded 20. By
  // `first` alone the answer would be 10, a false loss.
  expect(gapOf([first], 20)).toBeNull();
  expect(gapOf([first], 30)).toBe(20);
});

it.each([
  ['everything', (start: string) => [start], 10],
  ['more than there was', (start: string) => [start], 1000],
  ['a run that never was', (start: string) => ['made-up', start], 10],
  ['one with a made-up signature', (start: string) => [`x${start}`, start], 10],
  ['no run', () => [], 1000],
])('lacks nothing, whoever claims to know %s', (_, known, lastOperation) => {
  // This run notes its end at 10, so even a claim of 1000 counts for nothing.
  const start = run(10);
  expect(gapOf(known(start), lastOperation)).toBeNull();
});

it('knows after a restart that it has all of an earlier run, and after a restore that it may not', () => {
  const first = run(10, { crashes: true });
  keep();
  const second = run(20, { crashes: true });
  const hasAll = (start: string, lastOperation: number) =>
    run(30, { crashes: true, ask: (starts) => starts.hasAll(start, lastOperation) });
  expect(hasAll(second, 20)).toBe(true);
  restore();
  // After the restore, the start that follows `first` recorded 10: operation 10 is covered, 15 is
  // not, and `second` is unknown.
  expect([hasAll(first, 10), hasAll(first, 15), hasAll(second, 20)]).toEqual([true, false, false]);
});
