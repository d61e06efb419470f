const lastOfUser = new Map<string, Promise<unknown>>();

/**
 * A lock for each user: opening, closing and wiping the database run one after the other, whichever system asks.
 * Otherwise a wipe could delete the database of the same user's next sign-in.
 */
export const inTurnForUser = <T>(userId: string, work: () => Promise<T>): Promise<T> => {
  const turn = (lastOfUser.get(userId) ?? Promise.resolve()).then(work, work);
  lastOfUser.set(userId, turn);
  return turn;
};
