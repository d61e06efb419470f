import { linked, observable } from '@legendapp/state';
import type { Session, User } from '@supabase/auth-js';

/*
 * All observables of the session. This file imports nothing else of it, so that every other file may follow them.
 */

export type AuthSession = Session;

/** Undefined while the session is being established at start, null when nobody is signed in. */
export const session$ = observable<AuthSession | null | undefined>(undefined);

/** Whether the session can no longer be renewed: the user keeps the local data, but must sign in again. */
export const sessionExpired$ = observable(false);

/** True while a sign-out that the user asked for runs, so that its event is not taken for an expiry. */
export const explicitSignOut$ = observable(false);

/** True while a sign-in link is being completed. */
export const deepLinkAuthPending$ = observable(false);

/** Each increment asks for one check of whether the session still holds. */
export const authFailureSignal$ = observable(0);

/** The last user who had a session on this device. */
export const lastAuthenticatedUserId$ = observable<string | null>(null);

/** A computed observable that begins with null, where Legend State's own begin with undefined. */
const computed$ = <T>(get: () => T | null) => observable<T | null>(linked({ initial: null, get }));

export const user$ = computed$<User>(() => session$.get()?.user ?? null);
export const userId$ = computed$<string>(() => session$.get()?.user.id ?? null);

/** The user whose local database is open: an expired session does not take it away. */
export const effectiveUserId$ = computed$<string>(
  () => userId$.get() ?? (sessionExpired$.get() ? lastAuthenticatedUserId$.get() : null),
);

/** Reports that a server refused the session. */
export const signalAuthFailure = () => {
  authFailureSignal$.set((count) => count + 1);
};
