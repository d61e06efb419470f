/*
 * Checks the count against transfer rows and bytes that are written straight to a device made for
 * Node, without an engine.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { countUnsentFiles } from './countUnsentFiles';
import { makeNodeDevice } from './fixtures/makeNodeDevice';
import { makeTransfer } from './fixtures/makeTransfer';

const device = makeNodeDevice();
// Vitest hoists this above the imports, so `device` may be read only once files are opened, not
// when the mock is set up.
vi.mock('#/device/files', () => ({ openUserFiles: (userId: string) => device.openUserFiles(userId) }));
afterEach(() => device.remove());

it('counts uploads of one user that have not arrived, also those given up, but no empty files', async () => {
  const { transfers, attachments } = device.openUserFiles('rana');
  const rows = [
    [makeTransfer({ kind: 'upload', status: 'processing' }), 'bytes'],
    [makeTransfer({ kind: 'upload', status: 'failed' }), 'bytes'],
    [makeTransfer({ kind: 'upload', status: 'failed' }), ''],
    [makeTransfer({ kind: 'upload', status: 'succeeded' }), 'bytes'],
    [makeTransfer({ kind: 'download', status: 'queued' }), 'bytes'],
  ] as const;
  for (const [index, [row, content]] of rows.entries()) {
    const fileId = `${index}`;
    await new Blob([content]).stream().pipeTo(await attachments.writable(`${row.collection}/${fileId}`));
    await transfers.update(fileId, () => JSON.stringify({ ...row, fileId }));
  }
  // Lies among the transfers but isn't one, so it must not change the count.
  await transfers.update('flag:paused:upload', () => 'true');
  // Rows 0 and 1 count. Row 2 is empty, 3 has arrived and 4 is a download.
  expect(await countUnsentFiles('rana')).toBe(2);
  // The server has the bytes of "3", but refused its document.
  expect(await countUnsentFiles('rana', new Set(['3', '4']))).toBe(3);
  expect(await countUnsentFiles('sami')).toBe(0);
});
