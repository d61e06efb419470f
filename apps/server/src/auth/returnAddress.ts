import { isLocalName } from '../http/isOwnOrigin.ts';

const NATIVE_CALLBACK = 'quorvelane://auth/callback';

/** Whether an address is the application's own. */
export const isReturnAddress = (address: string): boolean => {
  if (address === NATIVE_CALLBACK) return true;
  const url = URL.canParse(address) ? new URL(address) : undefined;
  return url?.protocol === 'http:' && isLocalName(url.hostname);
};

/**
 * Where a link or a provider may redirect to. That page gets the session's tokens, so an address that is not the
 * application's own is replaced by its first page (no open redirect).
 */
export const returnAddress = (wanted: string | undefined, origin: string): string =>
  wanted && isReturnAddress(wanted) ? wanted : origin;

/** Puts the answer into the fragment (behind "#"), which browsers send to no server. */
export const withFragment = (address: string, values: Record<string, string | number>): string =>
  `${address.replace(/#.*$/s, '')}#${new URLSearchParams(Object.entries(values).map(([name, value]) => [name, String(value)]))}`;
