import { createServer, type IncomingHttpHeaders, type Server } from 'node:http';
import { isIP } from 'node:net';
import { getRequestListener } from '@hono/node-server';
import { HOUR_MS } from '@quorvelane/domain/durations';
import { reviewWork } from './appReview/reviewWork.ts';
import { keepDeletions } from './auth/deletion/keepDeletions.ts';
import { keepBackups } from './backups/keepBackups.ts';
import { cloneWork } from './clone/cloneWork.ts';
import { keepCopies } from './clone/keepCopies.ts';
import { makeWidgetSocket } from './helpdesk/widgetSocket.ts';
import { type AppOptions, makeApp } from './http/app.ts';
import { isOwnOrigin } from './http/isOwnOrigin.ts';
import { makeStrangersLast } from './http/strangersLast.ts';
import { keepJobs } from './jobs/keepJobs.ts';
import { keepObjectsTidy } from './objects/keepObjectsTidy.ts';
import { reportClosedBucket } from './objects/reportClosedBucket.ts';
import { keepOperators } from './operators/keepOperators.ts';
import type { PublicSettings } from './publicSettings.ts';
import { keepRates } from './rates/keepRates.ts';
import { keepReminders } from './reminders/keepReminders.ts';
import { makeServices, type Services } from './services.ts';
import { keepScores } from './signUps/keepScores.ts';
import { serverStarts } from './sync/serverStarts.ts';
import { makeSyncStream } from './sync/syncStream.ts';
import { keepWaitingApplied } from './sync/upload/applyWaiting.ts';
import { addMissingTips } from './tips/addMissingTips.ts';
import { keepBuildsKnown } from './updates/knownBuilds.ts';

export type ServerOptions = AppOptions & {
  dataDir: string;
  /** 0: any free port. */
  port: number;
  /** The address at which browsers find the server, if not at its own port. */
  origin?: string;
  publicly?: PublicSettings;
  /**
   * Fills an empty database with the demonstration clinic; its members sign in with this password. `withOthers` adds
   * the people and clinics that operators find.
   */
  demo?: { password: string; withOthers?: boolean };
  /** Keeps the bytes of files in this bucket of an S3 service, whose address holds the key. */
  objectStorage?: string;
  /** For tests that state their own exchange rates. */
  withoutRates?: boolean;
};

export type RunningServer = {
  url: string;
  /** Made anew by `restart`. */
  readonly services: Services;
  stop(): Promise<void>;
  /** Ends and starts again with the same port and data. */
  restart(): Promise<void>;
};

const HOST = '127.0.0.1';
const SHUTDOWN_GRACE_MS = 2000;

const listen = (server: Server, port: number) =>
  new Promise<number>((resolve, reject) => {
    server.once('error', reject);
    server.listen(port, HOST, () => {
      server.off('error', reject);
      const address = server.address();
      resolve(typeof address === 'object' && address ? address.port : port);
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

/**
 * Whether a Host header names this machine. Against DNS rebinding: a page elsewhere can let its own name point to
 * 127.0.0.1, and would then count as this server's own page. It can't do that with a number or with "localhost".
 */
const isLocalHost = (host: string | undefined): boolean => {
  const name = host?.replace(/:\d+$/, '').toLowerCase();
  return name === 'localhost' || name === '[::1]' || isIP(name ?? '') === 4;
};

/**
 * Pages of other origins get no answer: they could use up the attempts that somebody has for signing in. Only browsers
 * send an Origin header; the application on a phone does so for its sync stream alone, and names this server.
 */
const refusalOf = ({ host, origin }: IncomingHttpHeaders, ownOrigin: string): string | undefined => {
  if (!isLocalHost(host)) return `Open ${ownOrigin} instead.\n`;
  if (origin !== undefined && !isOwnOrigin(origin, host)) return 'Only pages of this machine are answered.\n';
  return undefined;
};

/**
 * Node's default of five seconds is too short: on a busy machine, a client would reuse a connection just as the server
 * closes it.
 */
const IDLE_CONNECTION_MS = 60_000;

/** Node's default of five minutes would cut off each part of a photo, again and again, on a line of 20 kB a second. */
const LONGEST_REQUEST_MS = HOUR_MS;

const run = async (
  { dataDir, origin, publicly, demo, withoutRates, objectStorage, ...appOptions }: ServerOptions,
  wantedPort: number,
) => {
  let port = wantedPort;
  const ownOrigin = () => publicly?.origin ?? origin ?? `http://localhost:${port}`;
  const services = makeServices(dataDir, ownOrigin, objectStorage, publicly);
  addMissingTips(services, new Date());
  const syncStream = makeSyncStream(services);
  const widgetSocket = makeWidgetSocket(services);
  const endDeletions = keepDeletions(services);
  const endTidying = keepObjectsTidy(services);
  const endRates = withoutRates ? undefined : keepRates(services);
  const endReminders = keepReminders(services);
  const endBackups = keepBackups(services);
  const endOperators = keepOperators(services);
  const endScores = keepScores(services);
  const endJobs = keepJobs(services, { app_review: reviewWork, clone: cloneWork });
  const endApplying = keepWaitingApplied(services);
  const endCopies = keepCopies(services);
  const endBuilds = keepBuildsKnown(services.store, appOptions.webRoot);
  const answer = getRequestListener(makeApp(services, appOptions).fetch, { overrideGlobalObjects: false });

  const strangersLast = makeStrangersLast(services);

  const server = createServer((request, response) => {
    // Browsers take the content type as stated: they never run an answer because it looks like a page or a script.
    response.setHeader('x-content-type-options', 'nosniff');
    const refusal = refusalOf(request.headers, services.origin());
    if (refusal) {
      response.writeHead(403, { 'content-type': 'text/plain' }).end(refusal);
    } else {
      void strangersLast.receive(request, response, () => {
        if (!syncStream.handleRequest(request, response)) void answer(request, response);
      });
    }
  });
  server.on('connection', strangersLast.connect);
  server.keepAliveTimeout = IDLE_CONNECTION_MS;
  server.requestTimeout = LONGEST_REQUEST_MS;
  server.on('upgrade', (request, socket, head) => {
    socket.on('error', () => socket.destroy());
    const isRefused = refusalOf(request.headers, services.origin()) !== undefined;
    if (isRefused) return void socket.destroy();
    void strangersLast.receive(request, socket, () => {
      const isTaken = [syncStream, widgetSocket].some(({ handleUpgrade }) => handleUpgrade(request, socket, head));
      if (!isTaken) socket.destroy();
    });
  });

  const end = async () => {
    syncStream.close();
    widgetSocket.close();
    endDeletions();
    endTidying();
    endRates?.();
    endReminders();
    endBuilds();
    endApplying();
    endOperators();
    endScores();
    endCopies();
    const longWorkEnded = Promise.all([endBackups(), endJobs()]);
    await close(server);
    await longWorkEnded;
    serverStarts(services.store).noteEnd();
    services.store.close();
  };
  let ended: Promise<void> | undefined;
  const stop = () => {
    ended ??= end();
    return ended;
  };

  try {
    port = await listen(server, wantedPort);
    if (objectStorage)
      void reportClosedBucket(objectStorage, new URL(appOptions.webAddress ?? services.origin()).origin);
    if (demo) {
      const { seedDemoClinic } = await import('./demo/demoClinic.ts');
      await seedDemoClinic(services, demo);
    }
  } catch (error) {
    await stop();
    throw error;
  }
  return { port, services, stop };
};

export const startServer = async (options: ServerOptions): Promise<RunningServer> => {
  let running = await run(options, options.port);
  const { port } = running;
  return {
    url: `http://localhost:${port}`,
    get services() {
      return running.services;
    },
    stop: () => running.stop(),
    restart: async () => {
      await running.stop();
      running = await run(options, port);
    },
  };
};
