/*
 * Turns an error into the JSON answer of a route. An `AuthError` keeps its own status and code;
 * anything else becomes a 500 with a fixed text, so its message reaches only the report.
 */
import type { Context } from 'hono';
import { reportFailure } from '../../http/reportFailure.ts';
import { AuthError, TooManyTries } from '../AuthError.ts';

type Wording = (error: AuthError) => string | undefined;

export const answerError = (error: Error, c: Context, wordingOf: Wording = ({ message }) => message): Response => {
  const isRefusal = error instanceof AuthError;
  // What nobody waits for any more is dropped.
  if (!isRefusal && !c.req.raw.signal.aborted) reportFailure(`${c.req.method} ${c.req.path}`, error);
  if (error instanceof TooManyTries) c.header('retry-after', String(error.retryAfterSeconds));
  const refusal = isRefusal
    ? error
    : new AuthError(500, 'unexpected_failure', 'Unexpected failure, please check server logs');
  // A wording of undefined leaves `message` out of the JSON.
  return c.json({ code: refusal.code, message: wordingOf(refusal), ...refusal.fields }, refusal.status);
};
