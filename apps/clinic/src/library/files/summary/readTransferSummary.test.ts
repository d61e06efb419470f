/*
 * Checks the transfer summary against a test database, with a stub engine that supplies the
 * transfers and paused kinds. The cases cover the counts and the fraction, which failures are
 * shown, how they are worded, and which differences between two summaries are worth drawing.
 */
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { makeTransfer } from '../fixtures/makeTransfer';
import { type ListedTransfer, PARKED_FOREVER, type TransferKind } from '../vocabulary';
import { buildFailedRows } from './buildFailedRows';
import { readTransferSummary } from './readTransferSummary';
import { isSameSummary, type TransferKindSummary } from './TransferSummary';

let clinic: Awaited<ReturnType<typeof openTestDatabase>>;
beforeEach(async () => {
  clinic = await openTestDatabase();
});
afterEach(() => clinic.powersync.close());

const read = (transfers: readonly Partial<ListedTransfer>[], pausedKinds: TransferKind[] = []) =>
  readTransferSummary(clinic.db, {
    // The numbered ids keep transfers apart and match no row in `files`, so their sizes are
    // unknown unless a test gives an id and inserts that file.
    listTransfers: async () => transfers.map((given, at) => makeTransfer({ fileId: `file ${at}`, ...given })),
    pausedKinds: async () => pausedKinds,
  });

const half: Partial<ListedTransfer> = { status: 'processing', progress: 0.5 };
/**
 * `deadLettered` is what separates a transfer that was given up from a failed one that will run
 * again: without it, failed still counts as pending.
 */
const dead: Partial<ListedTransfer> = { status: 'failed', deadLettered: true };
const parked: Partial<ListedTransfer> = { status: 'skipped', nextEligibleAt: PARKED_FOREVER };

// Without sizes the fraction is the mean progress: 0.5 and none give (0.5 + 0) / 2 = 0.25. With no
// transfers the divisor is 1, so the result is 0 and not NaN.
it.each<[string, Partial<ListedTransfer>[], Partial<TransferKindSummary>]>([
  ['nothing', [], { inFlightCount: 0, hasBytes: false, fraction: 0 }],
  ['files of unknown size', [half, {}], { activeCount: 1, pendingCount: 1, hasBytes: false, fraction: 0.25 }],
  ['one that will be tried again', [{ status: 'failed' }], { pendingCount: 1, failedCount: 0 }],
  ['one that was given up', [dead], { inFlightCount: 0, failedCount: 1 }],
  ['one that was cancelled', [parked], { inFlightCount: 0, fraction: 0 }],
  ['one that a colleague has yet to send', [{ ...parked, errorCode: 'awaiting_upload' }], { pendingCount: 1 }],
  ['a paused one', [{ status: 'paused', nextEligibleAt: PARKED_FOREVER }], { inFlightCount: 0, pausedCount: 1 }],
  ['one in the other direction', [{ ...half, kind: 'upload' }], { inFlightCount: 0 }],
])('sums up %s', async (_what, transfers, expected) => {
  expect((await read(transfers)).downloads).toMatchObject(expected);
});

it('weighs files by their size', async () => {
  await clinic.insert('files', { id: 'small', size_bytes: 100 });
  await clinic.insert('files', { id: 'large', size_bytes: 300 });
  // Half of 100 bytes and none of 300 make 50 of 400, or 0.125. The plain mean of the progress
  // would be 0.25.
  const { downloads } = await read([{ ...half, fileId: 'small' }, { fileId: 'large' }]);
  expect(downloads).toMatchObject({ totalBytes: 400, transferredBytes: 50, hasBytes: true, fraction: 0.125 });
});

describe('failed transfers', () => {
  const failed: Partial<ListedTransfer>[] = [
    { ...dead, fileId: 'sent', kind: 'upload' },
    { ...dead, fileId: 'there' },
    { ...dead, fileId: 'missing' },
  ];
  // The ids come in the order of the transfers, as the selection only filters.
  const idsOf = async () => (await read(failed)).failed.map(({ fileId }) => fileId);

  it('leaves out downloads that could not succeed yet', async () => {
    await clinic.insert('files', { id: 'there', upload_status: 'succeeded' });
    await clinic.insert('files', { id: 'missing', upload_status: 'uploading' });
    // The upload needs no confirmation. Of the downloads, only the one whose file has the upload
    // status succeeded is kept.
    expect(await idsOf()).toEqual(['sent', 'there']);
  });

  it('shows them all when the files can’t be read', async () => {
    // Makes the status query reject, upon which every dead download counts as confirmed. Showing
    // one too many is preferred to hiding a failure.
    await clinic.powersync.close();
    expect(await idsOf()).toEqual(['sent', 'there', 'missing']);
  });

  it.each<[string, Partial<ListedTransfer>, string | null, object]>([
    ['a known reason', { errorCode: 'network', error: 'ETIMEDOUT' }, 'أشعة', { name: 'أشعة', detail: null }],
    [
      'an unknown reason',
      { errorCode: 'unknown', error: 'Unexpected end' },
      '',
      { name: 'ملف غير معروف', message: 'تعذّر إكمال العملية', detail: 'Unexpected end' },
    ],
    [
      'a profile picture',
      { collection: 'profile_picture' },
      null,
      { name: 'صورة شخصية', message: 'تعذّر إكمال العملية' },
    ],
  ])('describes %s', (_what, given, name, expected) => {
    // The name is filed under the fixture's own file id, because these cases give none. An empty
    // name and a null one both lead to a fallback: first the collection's name, then the general
    // one.
    const rows = buildFailedRows([makeTransfer({ ...dead, ...given })], new Map([['scan', name]]), new Map());
    expect(rows).toMatchObject([expected]);
  });
});

// Fractions are compared in whole percents: 0.504 rounds to 50 like 0.5, while 0.51 gives 51. In
// the last case the fraction is equal, but the transfer moves from the active count to the pending
// one.
it.each<[string, Partial<ListedTransfer>, boolean]>([
  ['less than a percent', { ...half, progress: 0.504 }, true],
  ['a percent', { ...half, progress: 0.51 }, false],
  ['another state', { progress: 0.5 }, false],
])('tells whether %s is worth drawing', async (_what, changed, expected) => {
  expect(isSameSummary(await read([half]), await read([changed]))).toBe(expected);
});
