/*
 * Takes the port, then the data folder, and then builds the services, their recurring work and the
 * front door. `serve` builds these and knows how to end them; `run` adds the port and the hold on
 * the folder, and gives both back when a start fails; `startServer` keeps the current run in a
 * variable that `restart` replaces. Ending goes the other way: door and work first, then the
 * store, then the folder.
 */
import type { Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { reviewWork } from './appReview/reviewWork.ts';
import { keepDeletions } from './auth/deletion/keepDeletions.ts';
import { keepBackups } from './backups/keepBackups.ts';
import { claimFolder } from './claimFolder.ts';
import { cloneWork } from './clone/cloneWork.ts';
import { keepCopies } from './clone/keepCopies.ts';
import { holdFolder } from './holdFolder.ts';
import type { AppOptions } from './http/app.ts';
import { makeFrontDoor, takePort } from './http/frontDoor.ts';
import { keepJobs } from './jobs/keepJobs.ts';
import { keepObjectsTidy } from './objects/keepObjectsTidy.ts';
import { reportClosedBucket } from './objects/reportClosedBucket.ts';
import { keepOperators } from './operators/keepOperators.ts';
import type { PublicSettings } from './publicSettings.ts';
import { keepRates } from './rates/keepRates.ts';
import { keepReminders } from './reminders/keepReminders.ts';
import { serverStarts } from './restore/serverStarts.ts';
import { makeServices, type Services } from './services.ts';
import { keepScores } from './signUps/keepScores.ts';
import { keepAddedCurrencies } from './sync/otherCurrencyAmounts.ts';
import { keepWaitingApplied } from './sync/upload/applyWaiting.ts';
import { keepRefusalsShort } from './sync/upload/keepRefusalsShort.ts';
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

const serve = async (
  httpServer: Server,
  { dataDir, origin, publicly, demo, withoutRates, objectStorage, ...appOptions }: ServerOptions,
) => {
  // The port in use, which with port 0 is the one that the system chose.
  const { port } = httpServer.address() as AddressInfo;
  claimFolder(dataDir, publicly);
  // The public origin goes before the `origin` option, and localhost with the actual port is used
  // when neither is given.
  const ownOrigin = () => publicly?.origin ?? origin ?? `http://localhost:${port}`;
  const services = makeServices(dataDir, ownOrigin, objectStorage, publicly);
  addMissingTips(services, new Date());
  const endDeletions = keepDeletions(services);
  const endTidying = keepObjectsTidy(services);
  const endRates = withoutRates ? undefined : keepRates(services);
  const endCurrencies = keepAddedCurrencies(services);
  const endSending = services.outbox.keepSending?.();
  const endReminders = keepReminders(services);
  const endBackups = keepBackups(services);
  const endOperators = keepOperators(services);
  const endScores = keepScores(services);
  const endJobs = keepJobs(services, { app_review: reviewWork, clone: cloneWork });
  const endApplying = keepWaitingApplied(services);
  const endForgetting = keepRefusalsShort(services.store);
  const endCopies = keepCopies(services);
  const endBuilds = keepBuildsKnown(services.store, appOptions.webRoot);
  const frontDoor = makeFrontDoor(httpServer, services, appOptions);

  // The store closes last. The door begins to close first but is awaited with the other work, so
  // that slow ends run side by side and not one after another.
  const end = async () => {
    const doorClosed = frontDoor.close();
    endDeletions();
    endTidying();
    endBuilds();
    endApplying();
    endForgetting();
    endOperators();
    endScores();
    endCopies();
    await Promise.all([
      doorClosed,
      endBackups(),
      endJobs(),
      endReminders(),
      endRates?.(),
      endCurrencies(),
      endSending?.(),
    ]);
    // Written after the work has ended, but before the close, as it needs the open store.
    serverStarts(services.store).noteEnd();
    services.store.close();
  };
  let ended: Promise<void> | undefined;
  const stop = () => {
    // A second call gets the promise of the first, so the store is closed once however often
    // `stop` is called.
    ended ??= end();
    return ended;
  };

  try {
    // Not awaited: the start doesn't depend on the bucket's answer.
    if (objectStorage)
      void reportClosedBucket(objectStorage, new URL(appOptions.webAddress ?? services.origin()).origin);
    if (demo) {
      const { seedDemoClinic } = await import('./demo/demoClinic.ts');
      await seedDemoClinic(services, demo);
    }
  } catch (error) {
    // The recurring work runs already, so a failed demo must end it and close the store before the
    // error goes on.
    await stop();
    throw error;
  }
  return { port, services, stop };
};

const run = async (options: ServerOptions, port: number) => {
  const httpServer = await takePort(port);
  // Does nothing until the folder is held, so that the catch below can call it even when
  // `holdFolder` itself throws.
  let letGo = () => {};
  try {
    letGo = holdFolder(options.dataDir);
    const { stop, ...running } = await serve(httpServer, options);
    // The folder is let go only once the store is closed; another server could otherwise open the
    // data too early.
    return { ...running, stop: () => stop().then(letGo) };
  } catch (error) {
    httpServer.close();
    letGo();
    throw error;
  }
};

export const startServer = async (options: ServerOptions): Promise<RunningServer> => {
  let running = await run(options, options.port);
  const { port } = running;
  return {
    url: `http://localhost:${port}`,
    // A getter, because `restart` replaces `running`: a plain property would keep the services
    // whose store is closed.
    get services() {
      return running.services;
    },
    stop: () => running.stop(),
    restart: async () => {
      await running.stop();
      // Runs after the stop, as port and folder must be free again. It takes the port of the first
      // run and not `options.port`, which may be 0 and would then give another address than `url`.
      running = await run(options, port);
    },
  };
};
