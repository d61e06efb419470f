import { MINUTE_MS } from './durations.ts';

/** For how long a one-time code is good. */
export const CODE_LIFETIME_MS = 15 * MINUTE_MS;

/**
 * For how long a page takes codes after it has asked for one. Its own is over then, and a newer one may come from a
 * stranger's sign-up with the same contact: it would open an account that has his password.
 */
export const CODE_PAGE_MS = CODE_LIFETIME_MS + 5 * MINUTE_MS;

/**
 * For how long the server remembers who asked for a code, so that it gives the new account no stranger's password. That must
 * outlast each page that asked, also when a later code could not be sent, and counts as over from the start.
 */
export const CODE_ASKERS_MS = CODE_LIFETIME_MS + CODE_PAGE_MS + 10 * MINUTE_MS;
