import { once } from 'node:events';
import { type IncomingMessage, request as send } from 'node:http';
import { buffer } from 'node:stream/consumers';
import type { PublicSettings } from '../publicSettings.ts';

export const publicly: PublicSettings = {
  origin: 'https://clinic.example',
  smtpUrl: 'smtps://clinic:secret@smtp.example',
  mailFrom: 'clinic@mail.example',
  signUp: 'invited',
};

/**
 * A `fetch` that asks a server with a public address as the proxy before it does, for somebody at any address in the
 * world.
 *
 *     const visit = fetchPublicly(server, '192.0.2.1');
 *     await visit('https://clinic.example/outbox');
 */
export const fetchPublicly =
  ({ url: server }: { url: string }, visitor = '192.0.2.1'): typeof fetch =>
  async (input, init) => {
    const wanted = new Request(input, init);
    const { host, pathname, search } = new URL(wanted.url);
    const body = Buffer.from(await wanted.arrayBuffer());
    const claimed = wanted.headers.get('x-forwarded-for');
    const headers = {
      ...Object.fromEntries(wanted.headers),
      host,
      'x-forwarded-for': claimed ? `${claimed}, ${visitor}` : visitor,
      ...(body.length > 0 && { 'content-length': body.length }),
    };
    const request = send(`${server}${pathname}${search}`, { method: wanted.method, headers });
    request.end(body);
    const [answer] = (await once(request, 'response')) as [IncomingMessage];
    const content = await buffer(answer);
    const status = answer.statusCode ?? 0;
    return new Response(status === 204 || status === 304 ? null : new Uint8Array(content), {
      status,
      headers: Object.entries(answer.headersDistinct).flatMap(([name, values = []]) =>
        values.map((value): [string, string] => [name, value]),
      ),
    });
  };
