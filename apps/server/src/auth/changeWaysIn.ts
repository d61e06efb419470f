import { HOUR_MS } from '@quorvelane/domain/durations';
import { makeTryLimit } from '../limits/tryLimit.ts';
import type { Services } from '../services.ts';
import { perStore } from '../store/perStore.ts';
import { TooManyTries } from './AuthError.ts';
import { contactOf } from './contacts.ts';
import { type WayInChange, wayInChangedMessage } from './messages.ts';

const CHANGES_PER_HOUR = 30;

const changesOf = perStore(() => makeTryLimit(CHANGES_PER_HOUR, HOUR_MS));

/**
 * Changes what opens an account, and reports it to the contacts that it had before: whoever finds an open device could
 * otherwise make the account their own unnoticed. After too many changes in an hour, which could no longer be reported,
 * the next ones are refused.
 */
export const changeWaysIn = <T>(
  { accounts, outbox, store }: Pick<Services, 'accounts' | 'outbox' | 'store'>,
  accountId: string,
  what: WayInChange,
  change: () => T,
): T =>
  store.transaction(() => {
    const { email, email_confirmed_at, phone, phone_confirmed_at } = accounts.requireAccount(accountId);
    const wait = changesOf(store).take(accountId);
    if (wait) throw new TooManyTries(wait, 'over_request_rate_limit');
    const changed = change();
    for (const address of [email_confirmed_at && email, phone_confirmed_at && phone]) {
      if (address) outbox.send(wayInChangedMessage(contactOf(address), what));
    }
    return changed;
  });
