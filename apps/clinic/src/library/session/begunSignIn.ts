import { MINUTE_MS } from '@quorvelane/domain/durations';
import { foldEmail } from '@quorvelane/domain/foldEmail';
import { deviceStorage } from '../storage/persisted';

const KEY = 'auth.begunSignIn';
/** A link in a message is valid for as long. */
const LIFETIME_MS = 15 * MINUTE_MS;

type Begun = { email: string | null; at: number };

/** Remembers that a sign-in link was requested here for an address or, with null, that a provider's page opened. */
export const noteBegunSignIn = (email: string | null): void =>
  deviceStorage.set(KEY, JSON.stringify({ email: email && foldEmail(email), at: Date.now() } satisfies Begun));

const read = (): Begun => JSON.parse(deviceStorage.getString(KEY) ?? '{"email":null,"at":0}');

/** Somebody gave up on a provider's page: the next link is no answer to it. One that was requested may still come. */
export const forgetProviderPage = (): void => {
  if (read().email === null) deviceStorage.remove(KEY);
};

/** Whether a link into this account belongs to a sign-in that was begun on this device. It holds for one link only. */
export const takeBegunSignIn = (email: string | undefined): boolean => {
  const { email: asked, at } = read();
  if (Date.now() - at > LIFETIME_MS || (asked !== null && asked !== email)) return false;
  deviceStorage.remove(KEY);
  return true;
};
