import { isOwnPage } from '../http/isOwnPage.ts';

const NATIVE_CALLBACK = 'quorvelane://auth/callback';

/** Whether an address is the application's own. */
export const isReturnAddress = (address: string, origin: string): boolean =>
  address === NATIVE_CALLBACK || isOwnPage(address, origin);

/**
 * Where a link or a provider may redirect to. That page gets the session's tokens, so an address that is not the
 * application's own is replaced by its first page (no open redirect).
 *
 * Messages show it, too, and anybody can have one sent. So it is written anew: an address may hold whole sentences, with
 * links to elsewhere, that would look like ours.
 */
export const returnAddress = (wanted: string | undefined, origin: string): string =>
  wanted && isReturnAddress(wanted, origin) ? new URL(wanted).href.replace(/#.*$/, '') : origin;

/** Puts the answer into the fragment (behind "#"), which browsers send to no server. */
export const withFragment = (address: string, values: Record<string, string | number>): string =>
  `${address}#${new URLSearchParams(Object.entries(values).map(([name, value]) => [name, String(value)]))}`;
