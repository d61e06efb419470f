/*
 * Runs the layer against a small in-memory engine, with the real summary hook between them. The
 * engine's state is the `transfers` list: a retry or cancellation removes an entry and calls the
 * listeners, and the tests wait for the screen to follow. The list is filled anew before each
 * test, while the listeners and `isOpen$` last for the whole module.
 */
import { observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import { act, screen, waitFor, within } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { system$ } from '#/library/data/system';
import { makeTransfer } from '#/library/files/fixtures/makeTransfer';
import { useTransferSummary } from '#/library/files/summary/useTransferSummary';
import type { ListedTransfer } from '#/library/files/vocabulary';
import { openTestClinic } from '#test/openTestClinic';
import { FailedTransfersLayer } from './FailedTransfersLayer';

let transfers: ListedTransfer[];
const listeners = new Set<() => void>();
/**
 * Both actions end alike here: the transfer leaves the list first, and the watchers are told after
 * that, so that whoever lists again finds it gone.
 */
const remove = async (fileId: string) => {
  transfers = transfers.filter((transfer) => transfer.fileId !== fileId);
  for (const listener of listeners) listener();
};
const engine = {
  listTransfers: async () => transfers,
  pausedKinds: async () => [],
  watch: (listener: () => void) => {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
  retryTransfer: vi.fn(remove),
  cancelTransfer: vi.fn(remove),
};

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  // The engine must be in place before anything is rendered, so this follows the opening of the
  // clinic, which sets up the system.
  Object.assign(system$.peek() as object, { ensureDocuments: async () => engine });
  const dead = { kind: 'upload', status: 'failed', deadLettered: true } as const;
  // One transfer carries an error code, which is shown as an Arabic sentence, and the other a
  // plain error text, which is shown as it stands.
  transfers = [
    makeTransfer({ ...dead, fileId: 'x-ray', errorCode: 'network' }),
    makeTransfer({ ...dead, fileId: 'face', collection: 'profile_picture', error: 'Unexpected end' }),
  ];
  // Gives the x-ray its name, which the tests expect without ".jpg". The other file has no such
  // entry and is listed as a personal picture.
  await clinic.insert('patient_documents', { id: 'document', file_id: 'x-ray', name: 'أشعة بانورامية.jpg' });
});
afterEach(() => clinic.close());

/**
 * Lives outside the component, so that a test can close and reopen the layer without mounting it
 * anew.
 */
const isOpen$ = observable(true);
const Failed = () => {
  const isOpen = useValue(isOpen$);
  const { ready, ...summary } = useTransferSummary();
  return <FailedTransfersLayer isOpen={isOpen && ready} onClose={() => {}} {...summary} />;
};
/**
 * Every row has buttons of the same names, so the row is found first, by its file's name.
 */
const press = (name: string, button: string) =>
  within(screen.getByRole('group', { name })).getByRole('button', { name: button });

it('lists failed transfers with their reasons, until they are retried or cancelled', async () => {
  const user = await clinic.show(<Failed />);
  await screen.findByText('تعذّر الاتصال بالإنترنت');
  expect(screen.getByText('Unexpected end')).toBeTruthy();

  // Rejects one call only: the transfer stays listed, and the next press reaches `remove` again.
  engine.retryTransfer.mockRejectedValueOnce(new Error('The disk is full'));
  await user.click(press('أشعة بانورامية', 'إعادة المحاولة'));
  expect((await screen.findByRole('alert')).textContent).toBe('تعذّر تنفيذ الإجراء: The disk is full');

  await user.click(press('أشعة بانورامية', 'إعادة المحاولة'));
  await waitFor(() => expect(screen.queryByText('أشعة بانورامية')).toBeNull());
  expect(screen.queryByRole('alert')).toBeNull();

  await user.click(press('صورة شخصية', 'إلغاء النقل'));
  await screen.findByText('لا عمليات فاشلة');
  await screen.findByText('كل الملفات وصلت بنجاح');
  // A paused upload isn't a failed one: the list stays empty, but the text below changes from "all
  // arrived" to one file waiting. The list is replaced by hand here, so the listeners must be
  // called by hand too.
  transfers = [makeTransfer({ kind: 'upload', fileId: 'face', status: 'paused' })];
  for (const listener of listeners) listener();
  await screen.findByText('لم يصل إلى الخادم بعد: ملف واحد');
  expect(engine.cancelTransfer).toHaveBeenCalledWith('face', 'upload');
  expect(engine.retryTransfer).toHaveBeenLastCalledWith('x-ray', 'upload');
});

it('forgets a failed attempt when it is opened again', async () => {
  const user = await clinic.show(<Failed />);
  await screen.findByText('أشعة بانورامية');
  engine.retryTransfer.mockRejectedValueOnce(new Error('The disk is full'));
  await user.click(press('أشعة بانورامية', 'إعادة المحاولة'));
  await screen.findByRole('alert');

  // Each change has its own `act`, so that the layer is rendered closed in between. Set together,
  // the two could cancel out, and the effect that clears the message wouldn't run.
  await act(async () => isOpen$.set(false));
  await act(async () => isOpen$.set(true));
  await screen.findByText('أشعة بانورامية');
  expect(screen.queryByRole('alert')).toBeNull();
});
