/*
 * Checks the count of files that would be lost with this device, against real stores of a
 * temporary device rather than mocks of them. The cases build on each other: rows and bytes stored
 * early stay for the later expectations, so their order matters.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { findFilesOnlyHere } from './findFilesOnlyHere';
import { makeNodeDevice } from './fixtures/makeNodeDevice';
import { makeTransfer } from './fixtures/makeTransfer';

const device = makeNodeDevice();
// The mock reads `device` only when files are opened, since `vi.mock` is moved above the
// declaration.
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
  // Bytes are stored apart from the transfer's row, so either can exist without the other.
  const store = async (fileId: string, collection: string, content: string) =>
    new Blob([content]).stream().pipeTo(await attachments.writable(`${collection}/${fileId}`));
  for (const [index, [row, content]] of rows.entries()) {
    const fileId = `${index}`;
    await store(fileId, row.collection, content);
    await transfers.update(fileId, () => JSON.stringify({ ...row, fileId }));
  }
  // Flags lie in the same store as the transfers and must not be counted as one.
  await transfers.update('flag:paused:upload', () => 'true');
  expect(await findFilesOnlyHere('rana')).toEqual({ unsent: 2, refused: [] });
  // The server has lost "3", and "5", which came from there. Of "6" a power cut has left only the bytes.
  await transfers.update('5', () =>
    JSON.stringify(makeTransfer({ fileId: '5', kind: 'download', status: 'succeeded' })),
  );
  for (const fileId of ['5', '6']) await store(fileId, 'patient_document', 'bytes');
  const lacking = ['0', '3', '5', '6', 'elsewhere'].map((fileId) => ({ fileId, collection: 'patient_document' }));
  // The four are "0", "1", "3" and "6". "0" is both an unfinished upload and lacking but counts
  // once, "2" is empty, "5" can be fetched from elsewhere, and "elsewhere" has no bytes here.
  expect(await findFilesOnlyHere('rana', { refused: [], lacking })).toEqual({ unsent: 4, refused: [] });
  expect(await findFilesOnlyHere('sami')).toEqual({ unsent: 0, refused: [] });

  // Nobody has to wait for refused documents, of which one was deleted here before.
  await store('forgotten', 'patient_document', 'bytes');
  const refused = ['0', 'forgotten', 'deleted'].map((fileId) => ({ fileId, name: 'ابتسامة.jpg' }));
  const found = await findFilesOnlyHere('rana', { refused, lacking: [] });
  // Only "1" is still awaited, since "0" has moved to the refused ones. "deleted" is left out
  // because it has no bytes.
  expect(found).toEqual({ unsent: 1, refused: refused.slice(0, 2) });
});
