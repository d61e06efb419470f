import { pause } from '#/utils/pause';

const PAUSE_MS = 400;

/** Makes a call again when it fails, each time after a longer pause. */
export const withRetry = async <Result>(call: () => Promise<Result>, tries = 3): Promise<Result> => {
  for (let attempt = 1; ; attempt++) {
    try {
      return await call();
    } catch (error) {
      if (attempt >= tries) throw error;
      await pause(PAUSE_MS * attempt);
    }
  }
};
