/*
 * Checks the order in which a picture's address is found: the copy on the device, then the
 * server's, then null. Stubs that resolve, reject, throw or hang take the place of the three
 * accessors.
 */
import { expect, it, vi } from 'vitest';
import { resolveAvatarSource } from './resolveAvatarSource';

/**
 * Throws before there is a promise, unlike `fail`, so the accessor has to be called inside the
 * `try`.
 */
const refuse = () => {
  throw new Error('no engine');
};
const fail = async () => {
  throw new Error('no answer');
};
/**
 * Never settles: a lookup that waited for the download would time out.
 */
const never = () => new Promise<never>(() => {});
const nothing = async () => null;
const kept = async (id: string) => `blob:${id}`;
const signed = async (id: string) => `https://server/${id}`;

it.each([
  ['the copy on the device', { cachedUri: kept, requestDownload: never, sign: signed }, 'blob:face'],
  [
    'the server’s until there is one',
    { cachedUri: nothing, requestDownload: never, sign: signed },
    'https://server/face',
  ],
  [
    'the server’s where no file can be read',
    { cachedUri: refuse, requestDownload: refuse, sign: signed },
    'https://server/face',
  ],
  ['none without a network', { cachedUri: nothing, requestDownload: fail, sign: fail }, null],
  ['none that is empty', { cachedUri: async () => '', requestDownload: fail, sign: async () => '' }, null],
])('gives %s', async (_, access, found) => {
  expect(await resolveAvatarSource('face', access)).toBe(found);
});

it('fetches a copy only when there is none', async () => {
  const requestDownload = vi.fn(fail);
  const sign = vi.fn(signed);
  await resolveAvatarSource('here', { cachedUri: kept, requestDownload, sign });
  expect(sign).not.toHaveBeenCalled();
  // The download isn't awaited, but it is requested before `sign`, so the call is already recorded
  // here.
  await resolveAvatarSource('away', { cachedUri: nothing, requestDownload, sign });
  expect(requestDownload.mock.calls).toEqual([['away']]);
});
