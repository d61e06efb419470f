import type { IncomingMessage } from 'node:http';
import type { Services } from '../services.ts';

/** Some proxies add the port, which is another one for each connection: 192.0.2.1:4711 or [2001:db8::1]:4711 */
const WITH_PORT = /^(?:([\d.]+):\d+|\[(.+)\](?::\d+)?)$/;

/**
 * From where a request comes. A server with an address of its own stands behind a proxy, which adds at the end of
 * X-Forwarded-For whom it sees; what stands before that, callers may have made up.
 */
export const callerAddress = (
  { headers, socket }: Pick<IncomingMessage, 'headers' | 'socket'>,
  { publicly }: Pick<Services, 'publicly'>,
): string => {
  const forwarded = publicly && String(headers['x-forwarded-for'] ?? '');
  const last = forwarded?.split(',').at(-1)?.trim();
  return last?.replace(WITH_PORT, '$1$2') || (socket.remoteAddress ?? '');
};
