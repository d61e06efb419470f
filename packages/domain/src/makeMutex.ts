/**
 * A mutex for each key: work with the same key runs one after the other, in the order of the calls. A failure reaches
 * only the caller whose work failed, and the next runs all the same. Work that waits for its own key deadlocks.
 */
export const makeKeyedMutex = () => {
  const lastTurns = new Map<string, Promise<void>>();
  return <T>(key: string, work: () => Promise<T>): Promise<T> => {
    const turn = (lastTurns.get(key) ?? Promise.resolve()).then(work);
    const end = () => {
      if (lastTurns.get(key) === ended) lastTurns.delete(key);
    };
    const ended = turn.then(end, end);
    lastTurns.set(key, ended);
    return turn;
  };
};

/** A single mutex; see `makeKeyedMutex`. */
export const makeMutex = () => {
  const inTurn = makeKeyedMutex();
  return <T>(work: () => Promise<T>): Promise<T> => inTurn('', work);
};
