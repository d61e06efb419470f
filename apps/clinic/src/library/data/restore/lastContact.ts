import type { CommonPowerSyncDatabase } from '@powersync/common';
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { serverNow } from '#/library/api/serverClock';
import { persistedUser$ } from '#/library/storage/persisted';

/**
 * When this device had a connection to the server last, by the server's clock; 0 if it never had one. A restored server
 * learns by it until when the former one was there, and sent reminders.
 */
export const lastContact$ = (userId: string) => persistedUser$(userId, 'serverSeenAt', 0);

/** Keeps `lastContact$` up to date, until the returned function is called. */
export const followContact = (
  database: Pick<CommonPowerSyncDatabase, 'registerListener'>,
  userId: string,
): (() => void) => {
  const seenAt$ = lastContact$(userId);
  let isConnected = false;
  let isAlive = false;
  let lookedAt = Date.now();
  const look = () => {
    const now = Date.now();
    // After a sleep, the engine takes a connection that is long dead for an open one.
    if (now - lookedAt > 2 * MINUTE_MS) isAlive = false;
    lookedAt = now;
    if (isAlive) seenAt$.set(serverNow());
  };
  const stop = database.registerListener({
    statusChanged: ({ connected }) => {
      if (connected === isConnected) return;
      isConnected = connected;
      look();
      isAlive = connected;
      look();
    },
  });
  const timer = setInterval(look, MINUTE_MS);
  return () => {
    stop();
    clearInterval(timer);
  };
};
