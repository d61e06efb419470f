import { persistedDevice$, persistedUser$ } from '../storage/persisted';

/** The users whose databases are on this device: after a session has expired, somebody else may have signed in. */
const users$ = persistedDevice$<string[]>('usersOnDevice', []);

export const noteUserOnDevice = (userId: string) => {
  if (!users$.peek().includes(userId)) users$.set([...users$.peek(), userId]);
};

export const forgetUserOnDevice = (userId: string) => users$.set(users$.peek().filter((known) => known !== userId));

export const hasNothingToSend = (userId: string) => persistedUser$(userId, 'pendingUploadCount', 0).peek() === 0;

/**
 * The run of the server that has all that a user's device has received and sent. A later run may have been restored from
 * an older copy, which lacks some of it. Null once the data was wiped; files that could not be removed may be left.
 */
export const completeServer$ = (userId: string) => persistedUser$<string | null>(userId, 'completeServer', '');

/** Whether the databases of users are on this device, of whom nobody may be signed in. */
export const hasUsersOnDevice = () => users$.peek().length > 0;

/** Users who have sent everything, but to an earlier run of the server. */
export const usersOfEarlierServers = (server: string) =>
  users$.peek().filter((userId) => {
    const complete = completeServer$(userId).peek();
    return hasNothingToSend(userId) && complete !== null && complete !== server;
  });

/** Users whose data can be deleted here without losing anything: this run of the server has all of it. */
export const usersKnownToServer = (server: string | null) =>
  users$.peek().filter((userId) => {
    const complete = completeServer$(userId).peek();
    return hasNothingToSend(userId) && (complete === null || complete === server);
  });
