import { isLocalName } from '../http/isOwnOrigin.ts';

const NATIVE_CALLBACK = 'quorvelane://auth/callback';

/**
 * Where a link or a provider leads back to. The address gets a session's tokens, and links in messages are trusted:
 * whatever is not the application's own becomes its first page.
 */
export const returnAddress = (wanted: string | undefined, origin: string): string => {
  if (!wanted || !URL.canParse(wanted)) return origin;
  const { protocol, hostname } = new URL(wanted);
  const isApplication = wanted === NATIVE_CALLBACK || (protocol === 'http:' && isLocalName(hostname));
  return isApplication ? wanted : origin;
};

/** Puts the answer behind "#": what stands there is sent to no server. */
export const withFragment = (address: string, values: Record<string, string | number>): string =>
  `${address.replace(/#.*$/s, '')}#${new URLSearchParams(Object.entries(values).map(([name, value]) => [name, String(value)]))}`;
