import type { ResolvedWebSQLOpenOptions } from '@powersync/web';
import { afterEach, expect, it, vi } from 'vitest';
import { openReaderAhead } from './openReaderAhead';

afterEach(() => void vi.unstubAllGlobals());

const options = { dbFilename: 'rana.db' } as ResolvedWebSQLOpenOptions;

it('holds the reading connection until the engine has taken it over, and asks for none of a new database', async () => {
  const files = new Set<string>();
  const held = new Set<string>();
  const getFileHandle = async (name: string) => {
    if (!files.has(name)) throw new DOMException('', 'NotFoundError');
    return { name };
  };
  const request = async (name: string, work: () => Promise<void>) => {
    held.add(name);
    await work().finally(() => held.delete(name));
  };
  vi.stubGlobal('navigator', { storage: { getDirectory: async () => ({ getFileHandle }) }, locks: { request } });
  const postMessage = vi.fn();
  const makeWorker = vi.fn(() => ({ postMessage }) as unknown as Worker);

  expect(await openReaderAhead(options, makeWorker, async () => {})).toBeUndefined();
  expect(makeWorker).not.toHaveBeenCalled();

  files.add('rana.db');
  let fail = (_: Error) => {};
  const engineIsOpen = new Promise<void>((_, reject) => {
    fail = reject;
  });
  expect(await openReaderAhead(options, makeWorker, () => engineIsOpen)).toBe(makeWorker.mock.results[0]?.value);
  const { lockName, database } = postMessage.mock.lastCall?.[0].argumentList[0].value ?? {};
  expect(database).toMatchObject({ filename: 'rana.db', readonly: true });
  expect([...held]).toEqual([lockName]);
  fail(new Error('The file is damaged'));
  await vi.waitFor(() => expect(held.size).toBe(0));
});
