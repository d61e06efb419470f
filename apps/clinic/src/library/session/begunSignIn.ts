import { MINUTE_MS } from '@quorvelane/domain/durations';
import { foldEmail } from '@quorvelane/domain/foldEmail';
import { deviceStorage } from '../storage/persisted';

const KEY = 'auth.begunSignIn';
/** As long as the link in a message. */
const LIFETIME_MS = 15 * MINUTE_MS;

type Begun = { email: string | null; at: number };

/** Somebody on this device asked for a link to this address, or went to the page of Google or Apple. */
export const noteBegunSignIn = (email: string | null): void =>
  deviceStorage.set(KEY, JSON.stringify({ email: email && foldEmail(email), at: Date.now() } satisfies Begun));

/** Whether a link into this account answers what was begun here; once. */
export const takeBegunSignIn = (email: string | undefined): boolean => {
  const { email: asked, at }: Begun = JSON.parse(deviceStorage.getString(KEY) ?? '{"email":null,"at":0}');
  if (Date.now() - at > LIFETIME_MS || (asked !== null && asked !== email)) return false;
  deviceStorage.remove(KEY);
  return true;
};
