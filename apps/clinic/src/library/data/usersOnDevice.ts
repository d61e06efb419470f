import { persistedDevice$, persistedUser$ } from '../storage/persisted';

/** The users whose databases are on this device: after a session has expired, somebody else may have signed in. */
const users$ = persistedDevice$<string[]>('usersOnDevice', []);

export const noteUserOnDevice = (userId: string) => {
  if (!users$.peek().includes(userId)) users$.set([...users$.peek(), userId]);
};

export const forgetUserOnDevice = (userId: string) => users$.set(users$.peek().filter((known) => known !== userId));

export const hasNothingToSend = (userId: string) => persistedUser$(userId, 'pendingUploadCount', 0).peek() === 0;

/** Users whose data can be deleted here without losing anything. */
export const usersWithNothingToSend = () => users$.peek().filter(hasNothingToSend);
