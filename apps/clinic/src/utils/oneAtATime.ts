/** Ignores calls while the previous one is still running, so that a double press acts once. */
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
