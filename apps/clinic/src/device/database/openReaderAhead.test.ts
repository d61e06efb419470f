/*
 * Checks that the lock named in the message to the worker is held from the start and released once
 * the engine's opening has settled, here by a failure. The fake lock manager keeps in `held` the
 * names whose work still runs.
 */
import type { ResolvedWebSQLOpenOptions } from '@powersync/web';
import { afterEach, expect, it, vi } from 'vitest';
import { openReaderAhead } from './openReaderAhead';

afterEach(() => void vi.unstubAllGlobals());

const options = { dbFilename: 'rana.db' } as ResolvedWebSQLOpenOptions;

it('holds the reading connection until the engine has taken it over', async () => {
  const held = new Set<string>();
  const request = async (name: string, work: () => Promise<void>) => {
    held.add(name);
    await work().finally(() => held.delete(name));
  };
  vi.stubGlobal('navigator', { locks: { request } });
  const postMessage = vi.fn();
  let fail = (_: Error) => {};
  const engineIsOpen = new Promise<void>((_, reject) => {
    fail = reject;
  });
  openReaderAhead(options, { postMessage } as unknown as Worker, () => engineIsOpen);
  // The fake runs the work synchronously, so the message is posted before `openReaderAhead`
  // returns.
  const { lockName, database } = postMessage.mock.lastCall?.[0].argumentList[0].value ?? {};
  expect(database).toMatchObject({ filename: 'rana.db', readonly: true });
  expect([...held]).toEqual([lockName]);
  fail(new Error('The file is damaged'));
  await vi.waitFor(() => expect(held.size).toBe(0));
});
