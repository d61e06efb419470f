import type { IncomingMessage } from 'node:http';
import type { Services } from '../services.ts';

/**
 * From where a request comes. A server with an address of its own stands behind a proxy, which adds at the end of
 * X-Forwarded-For whom it sees; what stands before that, callers may have made up.
 */
export const callerAddress = (
  { headers, socket }: Pick<IncomingMessage, 'headers' | 'socket'>,
  { publicly }: Pick<Services, 'publicly'>,
): string => {
  const forwarded = publicly && String(headers['x-forwarded-for'] ?? '');
  return forwarded?.split(',').at(-1)?.trim() || (socket.remoteAddress ?? '');
};
