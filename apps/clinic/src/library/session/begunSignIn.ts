import { MINUTE_MS } from '@quorvelane/domain/durations';
import { foldEmail } from '@quorvelane/domain/foldEmail';
import { openTabStore } from '#/device/keyValue';
import { deviceStorage } from '../storage/persisted';

const KEY = 'auth.begunSignIn';
/** A link in a message is valid for as long. */
const LIFETIME_MS = 15 * MINUTE_MS;

/** A provider answers in the tab that shows its page, whatever happens in others. Requested links open in any tab. */
const tabStorage = openTabStore('device');

type Requested = { email: string; at: number };

const isRecent = (at: number) => Date.now() - at <= LIFETIME_MS;

/** Remembers that a sign-in link was requested here for an address. */
export const noteRequestedLink = (email: string): void =>
  deviceStorage.set(KEY, JSON.stringify({ email: foldEmail(email), at: Date.now() } satisfies Requested));

export const noteProviderPage = (): void => tabStorage.set(KEY, String(Date.now()));

/** Somebody gave up on a provider's page: the next link is no answer to it. */
export const forgetProviderPage = (): void => tabStorage.remove(KEY);

/** Whether a link into this account belongs to a sign-in that was begun on this device. It holds for one link only. */
export const takeBegunSignIn = (email: string | undefined): boolean => {
  if (isRecent(Number(tabStorage.getString(KEY) ?? 0))) {
    forgetProviderPage();
    return true;
  }
  const requested: Requested = JSON.parse(deviceStorage.getString(KEY) ?? '{"email":"","at":0}');
  if (!isRecent(requested.at) || requested.email !== email) return false;
  deviceStorage.remove(KEY);
  return true;
};
