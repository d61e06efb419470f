/*
 * Checks the order of the rules: a known code decides first, even without a status; then a
 * retryable name or a missing status outweighs a 4xx, of which 429 is excepted.
 */
import { expect, it } from 'vitest';
import { isUnrefreshableAuthError } from './isUnrefreshableAuthError';

it.each([
  [null, false],
  [{ code: 'session_not_found' }, true],
  [{ status: 400, code: 'refresh_token_already_used' }, true],
  [{ status: 400 }, true],
  [{ status: 403, code: 'anything' }, true],
  [{ status: 403, name: 'AuthRetryableFetchError' }, false],
  [{ status: 0 }, false],
  [{}, false],
  [{ status: 429 }, false],
  [{ status: 503 }, false],
])('%j means that the session is gone: %s', (error, expected) => {
  expect(isUnrefreshableAuthError(error)).toBe(expected);
});
