import { afterEach, expect, it, vi } from 'vitest';
import { countUnsentFiles } from './countUnsentFiles';
import { makeNodeDevice } from './fixtures/makeNodeDevice';
import { makeTransfer } from './fixtures/makeTransfer';

const device = makeNodeDevice();
vi.mock('../../device/files', () => ({ openUserFiles: (userId: string) => device.openUserFiles(userId) }));
afterEach(() => device.remove());

it('counts the uploads of one person that have not arrived, also those given up', async () => {
  const { transfers } = device.openUserFiles('rana');
  const rows = [
    makeTransfer({ kind: 'upload', status: 'processing' }),
    makeTransfer({ kind: 'upload', status: 'failed' }),
    makeTransfer({ kind: 'upload', status: 'succeeded' }),
    makeTransfer({ kind: 'download', status: 'queued' }),
  ];
  for (const [index, row] of rows.entries()) await transfers.update(`${index}`, () => JSON.stringify(row));
  await transfers.update('flag:paused:upload', () => 'true');
  expect(await countUnsentFiles('rana')).toBe(2);
  expect(await countUnsentFiles('sami')).toBe(0);
});
