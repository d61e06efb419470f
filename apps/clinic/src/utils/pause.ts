/**
 * Resolves after the given milliseconds; a started pause can't be cancelled.
 */
export const pause = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));
