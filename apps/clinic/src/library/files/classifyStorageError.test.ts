/*
 * Feeds errors in the shapes of several platforms to the classifier, and values that only resemble
 * them.
 */
import { expect, it } from 'vitest';
import { classifyStorageError } from './classifyStorageError';

// The number 22 counts only together with the name DOMException, and 640 only as a `code`, not as
// the thrown value itself.
it.each([
  [{ name: 'QuotaExceededError', message: '' }, 'device_storage_full'],
  [{ name: 'DOMException', code: 22 }, 'device_storage_full'],
  [Object.assign(new Error('write'), { code: 'ENOSPC' }), 'device_storage_full'],
  [new Error('disk I/O error'), 'device_storage_full'],
  [{ domain: 'NSCocoaErrorDomain', code: 640 }, 'device_storage_full'],
  ['write failed: NO SPACE LEFT ON DEVICE', 'device_storage_full'],
  [Object.assign(new Error('no such file'), { code: 'ENOENT' }), 'storage'],
  [{ code: 22 }, 'storage'],
  [null, 'storage'],
  [640, 'storage'],
])('%o means %s', (thrown, code) => {
  expect(classifyStorageError(thrown, 'storage').code).toBe(code);
});

// An empty message gives way to the error as a string, here "TypeError".
it('always gives a message', () => {
  expect(classifyStorageError(new TypeError(''))).toEqual({ code: 'unknown', message: 'TypeError' });
  expect(classifyStorageError({ message: 'closed' })).toEqual({ code: 'unknown', message: 'closed' });
});
