import { isLocalName } from '../http/isOwnOrigin.ts';

const NATIVE_CALLBACK = 'quorvelane://auth/callback';

/** Whether an address is the application's own. */
export const isReturnAddress = (address: string): boolean => {
  if (address === NATIVE_CALLBACK) return true;
  const url = URL.canParse(address) ? new URL(address) : undefined;
  return url?.protocol === 'http:' && isLocalName(url.hostname);
};

/**
 * Where a link or a provider leads back to. The address gets a session's tokens, and links in messages are trusted:
 * whatever is not the application's own becomes its first page.
 */
export const returnAddress = (wanted: string | undefined, origin: string): string =>
  wanted && isReturnAddress(wanted) ? wanted : origin;

/** Puts the answer behind "#": what stands there is sent to no server. */
export const withFragment = (address: string, values: Record<string, string | number>): string =>
  `${address.replace(/#.*$/s, '')}#${new URLSearchParams(Object.entries(values).map(([name, value]) => [name, String(value)]))}`;
