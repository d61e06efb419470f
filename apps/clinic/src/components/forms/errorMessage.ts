const BARE_CODE = /^\w+$/;

/**
 * What a failure tells the user: its own sentence, or else the fallback. The server's refusals have either a sentence
 * or a bare code.
 */
export const errorMessage = (error: unknown, fallback: string): string => {
  const message = error instanceof Error ? error.message.trim() : '';
  return message && !BARE_CODE.test(message) ? message : fallback;
};
