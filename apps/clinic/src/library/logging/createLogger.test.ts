/*
 * Follows messages from a logger to the console line, and exceptions to the reporter. The console
 * is spied on and silenced, so the tests read the finished text that the formatter from
 * `setupLogtape` produced.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { createLogger, reportErrorsTo } from './createLogger';
import { setupLogtape } from './setupLogtape';

afterEach(() => vi.restoreAllMocks());

it('writes messages as they are, braces included, followed by the additional values', async () => {
  const console = vi.spyOn(globalThis.console, 'warn').mockReturnValue();
  await setupLogtape();
  createLogger('Sync').warn('row {id} refused', { table: 'todos' }, new RangeError('too long'));
  const line = console.mock.calls.join();
  expect(line).toContain('quorvelane·Sync: row {id} refused {"table":"todos"} RangeError: too long');
});

it("adds an error's message where the browser's stack lacks it", async () => {
  const console = vi.spyOn(globalThis.console, 'error').mockReturnValue();
  await setupLogtape();
  // Imitates an engine whose stack holds only frames. As the message isn't found in it, name and
  // message are put in front.
  const failure = Object.assign(new TypeError('no network'), { stack: 'save@http://localhost/start.js:3:20' });
  createLogger('Sync').error('upload failed', failure);
  expect(console.mock.calls.join()).toContain('TypeError: no network\nsave@http');
});

it('reports exceptions, and only those', async () => {
  vi.spyOn(globalThis.console, 'error').mockReturnValue();
  // The reporter rejects on purpose: the logger must swallow that, or an unhandled rejection would
  // fail the run.
  const report = vi.fn().mockRejectedValue(new Error('no network'));
  reportErrorsTo(report);
  const logger = createLogger('Sync');
  const failure = new Error('refused');
  logger.error('upload failed', 'first try', failure);
  logger.error('no exception here', { code: 7 });
  // The exception is found behind the string `first try`, and the call without one reports
  // nothing. No waiting is needed, because the reporter is called before the first `await` takes
  // effect.
  expect(report.mock.calls).toEqual([[failure, { scope: 'Sync', message: 'upload failed' }]]);
});
