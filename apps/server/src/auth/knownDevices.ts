import { createHmac, randomBytes } from 'node:crypto';
import { DAY_MS } from '@quorvelane/domain/durations';
import type { Context } from 'hono';
import { getCookie, setCookie } from 'hono/cookie';
import { perStore } from '../store/perStore.ts';
import { sameText } from './sameText.ts';

/** No browser keeps a cookie for longer. */
const KEPT_SECONDS = (400 * DAY_MS) / 1000;

/**
 * Tells devices on which an account was opened before from those of strangers, who could else use up the tries of its
 * owner. The mark is a cookie. It opens nothing, and stays when its device signs out.
 */
export const knownDevicesOf = perStore((store) => {
  const key = store.remember('known_device_key', () => randomBytes(32).toString('base64url'));
  const sign = (...parts: string[]) => createHmac('sha256', key).update(JSON.stringify(parts)).digest('base64url');
  const nameOf = (accountId: string) => `known_${sign(accountId).slice(0, 16)}`;

  /** The id in the device's cookie; undefined for a device that the account doesn't know. */
  const find = (c: Context, accountId: string | undefined): string | undefined => {
    if (!accountId) return undefined;
    const [device = '', signature = ''] = getCookie(c, nameOf(accountId))?.split('.') ?? [];
    return device && sameText(signature, sign(accountId, device)) ? device : undefined;
  };

  return {
    remember: (c: Context, accountId: string): void => {
      const device = find(c, accountId) ?? randomBytes(16).toString('base64url');
      setCookie(c, nameOf(accountId), `${device}.${sign(accountId, device)}`, {
        path: '/auth/v1',
        maxAge: KEPT_SECONDS,
        httpOnly: true,
        sameSite: 'Strict',
        secure: new URL(c.req.url).protocol === 'https:',
      });
    },
    find,
  };
});
