import { settleWithin } from '#/utils/settleWithin';

export class TimeoutError extends Error {
  override readonly name = 'TimeoutError';
}

/** The step's outcome, or a TimeoutError. The step itself goes on in the background. */
export const withTimeout = <T>(operation: PromiseLike<T>, ms: number, label: string): Promise<T> =>
  settleWithin(operation, ms, () => new TimeoutError(`${label} timed out after ${ms} ms`));
