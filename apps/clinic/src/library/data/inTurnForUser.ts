const lastOfUser = new Map<string, Promise<unknown>>();

/**
 * Runs what opens, closes or wipes a user's database one after the other, whichever system asks: a wipe that is
 * still going on must never meet the database of the same user's next sign-in.
 */
export const inTurnForUser = <T>(userId: string, work: () => Promise<T>): Promise<T> => {
  const turn = (lastOfUser.get(userId) ?? Promise.resolve()).then(work, work);
  lastOfUser.set(userId, turn);
  return turn;
};
