import { settleWithin } from '#/utils/settleWithin';

/** The limit of a request to the sign-in service. */
export const SUPABASE_AUTH_REQUEST_TIMEOUT_MS = 15_000;
/** The limit of a request to the API. */
export const TRPC_REQUEST_TIMEOUT_MS = 90_000;
/** The limit of reading the session before a request, which may renew it. */
export const SESSION_LOOKUP_DEADLINE_MS = 35_000;

export class RequestTimeoutError extends Error {
  override readonly name = 'RequestTimeoutError';

  constructor(
    what: string,
    readonly timeoutMs: number,
  ) {
    super(`${what} timed out after ${timeoutMs}ms`);
  }
}

/** The promise's outcome, or a RequestTimeoutError. The promise itself goes on. */
export const withDeadline = <T>(promise: PromiseLike<T>, timeoutMs: number, what: string): Promise<T> =>
  settleWithin(promise, timeoutMs, () => new RequestTimeoutError(what, timeoutMs));

/** The address without its query, which may hold tokens: this text reaches the log. */
const describeRequest = (input: unknown) => {
  const address =
    typeof input === 'string' ? input : input instanceof URL ? input.href : (input as { url?: unknown } | null)?.url;
  return typeof address === 'string' ? address.replace(/\?.*$/s, '') : 'request';
};

/** A fetch whose requests are given up after a while, also while their answer is still coming in. */
export const createTimeoutFetch =
  (fetch: typeof globalThis.fetch, timeoutMs: number): typeof globalThis.fetch =>
  async (input, init) => {
    const what = describeRequest(input);
    const controller = new AbortController();
    let isTimedOut = false;
    setTimeout(() => {
      isTimedOut = !controller.signal.aborted;
      controller.abort(new RequestTimeoutError(what, timeoutMs));
    }, timeoutMs);
    // Not AbortSignal.any: Safari knows it only since 17.4.
    const caller = init?.signal;
    const abortWithCaller = () => controller.abort(caller?.reason);
    if (caller?.aborted) abortWithCaller();
    else caller?.addEventListener('abort', abortWithCaller, { once: true });
    try {
      return await withDeadline(fetch(input, { ...init, signal: controller.signal }), timeoutMs, what);
    } catch (error) {
      throw isTimedOut ? new RequestTimeoutError(what, timeoutMs) : error;
    }
  };
