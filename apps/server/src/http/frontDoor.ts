import { createServer, type IncomingHttpHeaders, type Server } from 'node:http';
import { isIP } from 'node:net';
import { getRequestListener } from '@hono/node-server';
import { DAY_MS, HOUR_MS } from '@quorvelane/domain/durations';
import { makeWidgetSocket } from '../helpdesk/widgetSocket.ts';
import type { Services } from '../services.ts';
import { makeSyncStream } from '../sync/syncStream.ts';
import { type AppOptions, makeApp } from './app.ts';
import { isOwnPage, isPublic } from './isOwnPage.ts';
import { makeStrangersLast } from './strangersLast.ts';

/** Also with an address of its own, only this machine reaches the server itself: a proxy here has the certificate. */
const HOST = '127.0.0.1';
const SHUTDOWN_GRACE_MS = 2000;

/**
 * A proxy opens a connection for each of a thousand strangers at once. Where Node's default of 511 can't hold them until
 * they are accepted, the system drops any, also a clinic's, which is then tried again only after seconds.
 */
const MOST_UNACCEPTED = 4096;

/**
 * Node's default of five seconds is too short: on a busy machine, a client would reuse a connection just as the server
 * closes it.
 */
const IDLE_CONNECTION_MS = 60_000;

/** Node's default of five minutes would cut off each part of a photo, again and again, on a line of 20 kB a second. */
const LONGEST_REQUEST_MS = HOUR_MS;

/** Browsers that were here once ask by `https:` alone from then on, whatever link they follow. */
const ONLY_HTTPS = `max-age=${(365 * DAY_MS) / 1000}`;

/**
 * Whether a Host header names the server: its address, or for a demonstration this machine. Against DNS rebinding: a page
 * elsewhere can let its own name point to 127.0.0.1, and would then count as this server's own page. It can't do that
 * with a number or with "localhost".
 */
const isOwnHost = (host: string, own: string): boolean => {
  if (isPublic(own)) return URL.canParse(`https://${host}`) && new URL(`https://${host}`).origin === own;
  const name = host.replace(/:\d+$/, '').toLowerCase();
  return name === 'localhost' || name === '[::1]' || isIP(name) === 4;
};

/**
 * Pages of other origins get no answer: they could use up the attempts that somebody has for signing in. Only browsers
 * send an Origin header; the application on a phone does so for its sync stream alone, and names this server.
 */
const refusalOf = ({ host = '', origin }: IncomingHttpHeaders, own: string): string | undefined => {
  if (!isOwnHost(host, own)) {
    return `Open ${own} instead.\n${isPublic(own) ? 'Its proxy must pass on the header Host.\n' : ''}`;
  }
  if (origin !== undefined && !isOwnPage(origin, own, host))
    return `Only pages of ${new URL(own).hostname} are answered.\n`;
  return undefined;
};

/**
 * Takes the port, or any free one for 0. This comes before all else: where it is taken, another server works with the
 * same data. Make the front door before awaiting anything, or the first requests are lost.
 */
export const takePort = (port: number): Promise<Server> =>
  new Promise((resolve, reject) => {
    const server = createServer();
    server.once('error', reject);
    server.listen(port, HOST, MOST_UNACCEPTED, () => {
      server.off('error', reject);
      resolve(server);
    });
  });

const close = (server: Server) =>
  new Promise<void>((resolve) => {
    // A connection that is just finishing its last response counts as busy, so idle ones are closed repeatedly.
    const tidy = setInterval(() => server.closeIdleConnections(), 20);
    const cutOff = setTimeout(() => server.closeAllConnections(), SHUTDOWN_GRACE_MS);
    server.close(() => {
      clearInterval(tidy);
      clearTimeout(cutOff);
      resolve();
    });
  });

/** Receives all requests, and leads those that are answered at all to what answers them, in their turn. */
export const makeFrontDoor = (server: Server, services: Services, options: AppOptions) => {
  const syncStream = makeSyncStream(services);
  const widgetSocket = services.publicly ? undefined : makeWidgetSocket(services);
  const answer = getRequestListener(makeApp(services, options).fetch, { overrideGlobalObjects: false });
  const strangersLast = makeStrangersLast(services);

  const told = new Set<string>();
  const tellOnce = (fault: string) => {
    if (!told.has(fault)) console.warn(fault);
    told.add(fault);
  };
  const askProxy = ({ 'x-forwarded-for': callers, 'sec-websocket-key': socket }: IncomingHttpHeaders) => {
    if (services.publicly && !callers)
      tellOnce('The proxy leaves out X-Forwarded-For: all callers share the limits of one network.');
    // Without "Upgrade", what asks for a WebSocket arrives as any other request.
    if (socket)
      tellOnce(
        'The proxy leaves out Upgrade and Connection: devices do without WebSockets, and notice later when a line is dead. docs/local-server.md shows what nginx needs.',
      );
  };

  server.on('request', (request, response) => {
    const own = services.origin();
    // Browsers take the content type as stated: they never run an answer because it looks like a page or a script.
    response.setHeader('x-content-type-options', 'nosniff');
    if (isPublic(own)) response.setHeader('strict-transport-security', ONLY_HTTPS);
    const refusal = refusalOf(request.headers, own);
    if (refusal) {
      response.writeHead(403, { 'content-type': 'text/plain' }).end(refusal);
      return;
    }
    askProxy(request.headers);
    void strangersLast.receive(request, response, () => {
      if (syncStream.handleRequest(request, response)) return;
      // The routes make addresses of the one that was called: they would begin with "http:", as the proxy calls.
      if (isPublic(own)) request.url = own + request.url;
      void answer(request, response);
    });
  });
  server.keepAliveTimeout = IDLE_CONNECTION_MS;
  server.requestTimeout = LONGEST_REQUEST_MS;
  server.on('upgrade', (request, socket, head) => {
    socket.on('error', () => socket.destroy());
    const isRefused = refusalOf(request.headers, services.origin()) !== undefined;
    if (isRefused) return void socket.destroy();
    void strangersLast.receive(request, socket, () => {
      const isTaken = [syncStream, widgetSocket].some((taker) => taker?.handleUpgrade(request, socket, head));
      if (!isTaken) socket.destroy();
    });
  });

  return {
    close: () => {
      syncStream.close();
      widgetSocket?.close();
      return close(server);
    },
  };
};
