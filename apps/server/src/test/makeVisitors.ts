import { makeAuthRoutes } from '../auth/authRoutes.ts';
import type { SessionAnswer } from '../auth/sessions.ts';
import type { TestServer } from './startTestServer.ts';

type Device = { cookie?: string; accessToken?: string };

/**
 * Sends requests to the sign-in service from any address in the world.
 *
 *     const post = makeVisitors(server);
 *     const { status, cookie, body } = await post('192.0.2.1', '/otp', { email });
 */
export const makeVisitors = ({ services }: TestServer) => {
  const routes = makeAuthRoutes(services);
  return async (remoteAddress: string, path: string, body: object, { cookie = '', accessToken }: Device = {}) => {
    const headers = {
      'content-type': 'application/json',
      cookie,
      ...(accessToken && { authorization: `Bearer ${accessToken}` }),
    };
    const request = { method: 'POST', headers, body: JSON.stringify(body) };
    const answer = await routes.request(path, request, { incoming: { socket: { remoteAddress } } });
    return {
      status: answer.status,
      cookie: answer.headers.get('set-cookie')?.split(';')[0],
      retryAfter: Number(answer.headers.get('retry-after')),
      body: (await answer.json()) as Partial<SessionAnswer> & { id?: string; code?: string },
    };
  };
};
