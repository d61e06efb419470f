import { afterEach, expect, it, vi } from 'vitest';
import { findFilesOnlyHere } from './findFilesOnlyHere';
import { makeNodeDevice } from './fixtures/makeNodeDevice';
import { makeTransfer } from './fixtures/makeTransfer';

const device = makeNodeDevice();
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
  const store = async (fileId: string, collection: string, content: string) =>
    new Blob([content]).stream().pipeTo(await attachments.writable(`${collection}/${fileId}`));
  for (const [index, [row, content]] of rows.entries()) {
    const fileId = `${index}`;
    await store(fileId, row.collection, content);
    await transfers.update(fileId, () => JSON.stringify({ ...row, fileId }));
  }
  await transfers.update('flag:paused:upload', () => 'true');
  expect(await findFilesOnlyHere('rana')).toEqual({ unsent: 2, refused: [] });
  // The server has lost "3".
  expect(await findFilesOnlyHere('rana', { refused: [], lost: ['3', '4'] })).toEqual({ unsent: 3, refused: [] });
  expect(await findFilesOnlyHere('sami')).toEqual({ unsent: 0, refused: [] });

  // Nobody has to wait for refused documents, of which one was deleted here before.
  await store('forgotten', 'patient_document', 'bytes');
  const refused = ['0', 'forgotten', 'deleted'].map((fileId) => ({ fileId, name: 'ابتسامة.jpg' }));
  const found = await findFilesOnlyHere('rana', { refused, lost: [] });
  expect(found).toEqual({ unsent: 1, refused: refused.slice(0, 2) });
});
