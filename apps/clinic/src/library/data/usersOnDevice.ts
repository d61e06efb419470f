import { persistedDevice$, persistedUser$ } from '../storage/persisted';

/** Whose clinics lie on this device. Somebody else may have signed in since, where a session had ended. */
const users$ = persistedDevice$<string[]>('usersOnDevice', []);

export const noteUserOnDevice = (userId: string) => {
  if (!users$.peek().includes(userId)) users$.set([...users$.peek(), userId]);
};

export const forgetUserOnDevice = (userId: string) => users$.set(users$.peek().filter((known) => known !== userId));

export const hasNothingToSend = (userId: string) => persistedUser$(userId, 'pendingUploadCount', 0).peek() === 0;

/** Everybody whose data could go without a loss. */
export const usersWithNothingToSend = () => users$.peek().filter(hasNothingToSend);
