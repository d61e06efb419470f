import { MINUTE_MS } from '@quorvelane/domain/durations';
import { foldEmail } from '@quorvelane/domain/foldEmail';
import { deviceStorage } from '../storage/persisted';
import { providerPageStore } from './providerPageStore';

const KEY = 'auth.begunSignIn';
const PROVIDER_PAGE_KEY = 'auth.providerPage';
/** A link in a message is valid for as long. */
const LIFETIME_MS = 15 * MINUTE_MS;

type Requested = { email: string; at: number };

const isRecent = (at: number) => Date.now() - at <= LIFETIME_MS;

/** Remembers that a sign-in link was requested here for an address. It may open in any tab. */
export const noteRequestedLink = (email: string): void =>
  deviceStorage.set(KEY, JSON.stringify({ email: foldEmail(email), at: Date.now() } satisfies Requested));

export const noteProviderPage = (): void => providerPageStore.set(PROVIDER_PAGE_KEY, String(Date.now()));

/** Somebody gave up on a provider's page: the next link is no answer to it. */
export const forgetProviderPage = (): void => providerPageStore.remove(PROVIDER_PAGE_KEY);

/** Whether a link into this account belongs to a sign-in that was begun on this device. It holds for one link only. */
export const takeBegunSignIn = (email: string | undefined): boolean => {
  if (isRecent(Number(providerPageStore.getString(PROVIDER_PAGE_KEY) ?? 0))) {
    forgetProviderPage();
    return true;
  }
  const requested: Requested = JSON.parse(deviceStorage.getString(KEY) ?? '{"email":"","at":0}');
  if (!isRecent(requested.at) || requested.email !== email) return false;
  deviceStorage.remove(KEY);
  return true;
};
