import { HOUR_MS } from '@quorvelane/domain/durations';
import { makePace } from '../limits/makePace.ts';
import type { Services } from '../services.ts';
import { perStore } from '../store/perStore.ts';
import { TooManyTries } from './AuthError.ts';
import { contactOf } from './contacts.ts';
import { type WayInChange, wayInChangedMessage } from './messages.ts';

/** Of each kind. */
const CHANGES_PER_HOUR = 30;

const changesOf = perStore(() =>
  makePace('reported changes of the ways into an account', CHANGES_PER_HOUR, HOUR_MS / CHANGES_PER_HOUR),
);

/**
 * Changes what opens an account, and reports it to the contacts that it had before: whoever finds an open device could
 * otherwise make the account their own unnoticed.
 *
 * After so many changes of one kind in an hour no more of it are reported: many of another kind must not hide a thief's
 * own number. Then further ways in (`isFurther`) are refused, but nothing else: a thief who makes many changes must not
 * keep the owner from shutting them out.
 */
export const changeWaysIn = <T>(
  { accounts, outbox, store }: Pick<Services, 'accounts' | 'outbox' | 'store'>,
  accountId: string,
  what: WayInChange,
  change: () => T,
  { isFurther = false }: { isFurther?: boolean } = {},
): T =>
  store.transaction(() => {
    const { email, email_confirmed_at, phone, phone_confirmed_at } = accounts.requireAccount(accountId);
    const changed = change();
    const wait = changesOf(store).take(`${accountId} ${what}`);
    if (wait && isFurther) throw new TooManyTries(wait, 'over_request_rate_limit');
    if (wait) return changed;
    for (const address of [email_confirmed_at && email, phone_confirmed_at && phone]) {
      if (address) outbox.send(wayInChangedMessage(contactOf(address), what));
    }
    return changed;
  });
