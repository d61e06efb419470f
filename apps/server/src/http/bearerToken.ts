/*
 * Takes the token from either kind of headers; a missing header or another scheme gives undefined.
 */
import type { IncomingHttpHeaders } from 'node:http';

export const bearerToken = (headers: Headers | IncomingHttpHeaders): string | undefined => {
  const sent = headers instanceof Headers ? headers.get('authorization') : headers.authorization;
  return /^Bearer (.+)$/i.exec(sent ?? '')?.[1];
};
