import { afterEach, expect, it, vi } from 'vitest';
import { createLogger, reportErrorsTo } from './createLogger';
import { setupLogtape } from './setupLogtape';

afterEach(() => vi.restoreAllMocks());

it('writes text as it stands, with what was added', async () => {
  const console = vi.spyOn(globalThis.console, 'warn').mockReturnValue();
  await setupLogtape();
  createLogger('Sync').warn('row {id} refused', { table: 'todos' }, new RangeError('too long'));
  const line = console.mock.calls.join();
  expect(line).toContain('quorvelane·Sync: row {id} refused {"table":"todos"} RangeError: too long');
});

it('reports exceptions, and only those', async () => {
  vi.spyOn(globalThis.console, 'error').mockReturnValue();
  const report = vi.fn().mockRejectedValue(new Error('no network'));
  reportErrorsTo(report);
  const logger = createLogger('Sync');
  const failure = new Error('refused');
  logger.error('upload failed', 'first try', failure);
  logger.error('no exception here', { code: 7 });
  expect(report.mock.calls).toEqual([[failure, { scope: 'Sync', message: 'upload failed' }]]);
});
