/*
 * Runs the same debug calls with the global flag unset and then set, with spies in place of the
 * console. After each test the spies and the flag are undone, so that neither reaches the next
 * one.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { attDebug, attDebugError, describeSignedUrl } from './attDebug';

afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

it('writes to the console only when a developer asks for it', () => {
  const debug = vi.spyOn(console, 'debug').mockReturnValue();
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  // The code lies under `data` to cover the fallback from `error.code` to `error.data.code`.
  const failure = Object.assign(new Error('gone', { cause: new Error('no line') }), { data: { code: 'NOT_FOUND' } });
  const trace = () => {
    attDebug('upload-plugin', 'begins', { size: 3 });
    attDebugError('uploads-api', 'init failed', failure);
    attDebugError('uploads-api', 'init failed', 'odd');
  };
  trace();
  expect([debug, warn].flatMap((spy) => spy.mock.calls)).toEqual([]);

  vi.stubGlobal('__ATTACHMENTS_DEBUG__', true);
  trace();
  expect(debug).toHaveBeenCalledExactlyOnceWith('[att:upload-plugin] begins', { size: 3 });
  // The description also has `retryable: undefined`, which `toEqual` ignores.
  expect(warn.mock.calls).toEqual([
    ['[att:uploads-api] init failed', { name: 'Error', message: 'gone', code: 'NOT_FOUND', cause: 'no line' }],
    ['[att:uploads-api] init failed', { value: 'odd' }],
  ]);
});

it('leaves out the signature of a presigned URL', () => {
  expect(describeSignedUrl('https://s3.test/clinic/scan?signature=secret')).toEqual({
    origin: 'https://s3.test',
    path: '/clinic/scan',
    query: true,
  });
  // Text that can't be parsed is shown up to 40 characters, so this short one comes back whole.
  expect(describeSignedUrl('no address')).toEqual({ unparseable: 'no address' });
});
