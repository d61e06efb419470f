/** Passes over a call that comes while the one before still runs: a double press asks once. */
export const oneAtATime = <Args extends unknown[]>(answer: (...args: Args) => Promise<unknown>) => {
  let isRunning = false;
  return async (...args: Args): Promise<void> => {
    if (isRunning) return;
    isRunning = true;
    try {
      await answer(...args);
    } finally {
      isRunning = false;
    }
  };
};
