/*
 * Presses "open" once per test and checks what reached the tab, the alert and the tracking. The
 * engine is a fake that answers from memory, and `beginOpeningFile` returns three spies in place
 * of a real tab. A test changes a single answer of the engine or of `show` beforehand, then calls
 * `open`, which waits until the hook is idle again.
 */
import { act, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { beforeEach, expect, it, vi } from 'vitest';
import { makeTransfer } from '#/library/files/fixtures/makeTransfer';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { useOpenDocument } from './useOpenDocument';

const mocks = vi.hoisted(() => ({ alert: vi.fn(), trackEvent: vi.fn(), system: {}, begin: vi.fn() }));
vi.mock('#/library/data/liveQueries', () => ({ useSystem: () => mocks.system }));
vi.mock('#/components/alert/useConfirm', () => ({ useAlert: () => mocks.alert }));
vi.mock('#/library/tracking/useTracking', () => ({ useTracking: () => mocks }));
vi.mock('#/device/openFile', () => ({ beginOpeningFile: mocks.begin }));

/**
 * The row's id and its file's id differ on purpose: events must carry the first, the engine is
 * asked with the second.
 */
const report = { id: 'report', name: 'تقرير.pdf', file_id: 'report-file', mime_type: 'application/pdf' };
const show = vi.fn();
const giveUp = vi.fn();
const showStatus = vi.fn();
/**
 * The defaults describe a file that is in the cache already. `getDownloadState` answers for the
 * other case, a file whose bytes its own device has yet to upload.
 */
const engine = {
  cachedUri: vi.fn(async () => 'blob:report' as string | null),
  stagedUri: async () => 'blob:report',
  requestDownload: async () => {},
  getDownloadState: vi.fn(async () => makeTransfer({ status: 'skipped', errorCode: 'awaiting_upload' })),
  ensureLocalBytes: vi.fn(async () => {}),
  watch: () => () => {},
  listTransfers: async () => [makeTransfer({ fileId: 'report-file', status: 'processing', progress: 0.4 })],
};

beforeEach(() => {
  vi.clearAllMocks();
  // `clearAllMocks` forgets the calls but keeps implementations, which the engine's defaults rely
  // on. `show` gets a new outcome in most tests, so its old one has to be dropped separately.
  show.mockReset();
  mocks.system = { ensureDocuments: async () => engine };
  mocks.begin.mockReturnValue({ show, giveUp, showStatus });
});

const InArabic = ({ children }: { children: ReactNode }) => <LocaleProvider locale="ar-SY">{children}</LocaleProvider>;

const open = async () => {
  const { result } = renderHook(() => useOpenDocument('patient'), { wrapper: InArabic });
  await act(async () => {
    // Not awaited yet: the expectation below must hold before any promise has had a chance to
    // resolve.
    const opened = result.current.open(report);
    // Browsers open a tab only within the press.
    expect(mocks.begin).toHaveBeenCalledWith('application/pdf');
    await opened;
  });
  // Checked here for every test, so a failure must end the busy state just as a success does.
  expect(result.current.isOpening).toBe(false);
};

it.each([
  ['opened', 'document:opened_externally'],
  ['saved', 'document:downloaded'],
])('records that a document was %s', async (outcome, event) => {
  show.mockResolvedValue(outcome);
  await open();
  expect(show).toHaveBeenCalledWith({ address: 'blob:report', name: 'تقرير.pdf', mimeType: 'application/pdf' });
  expect(mocks.trackEvent.mock.calls).toEqual([[event, { patientId: 'patient', documentId: 'report' }]]);
});

it('shows the progress of a large download in the tab that will show the document', async () => {
  // Holds the bytes back until the tab has been told 40 percent: the feed's progress of 0.4,
  // written in Arabic digits by the `ar-SY` formatter. Status that came only after the download
  // would be too late for `waitFor`.
  engine.ensureLocalBytes.mockImplementationOnce(() =>
    vi.waitFor(() => expect(showStatus).toHaveBeenLastCalledWith(expect.stringContaining('٤٠'))),
  );
  await open();
  expect(show).toHaveBeenCalled();
});

it.each([
  ['android.content.ActivityNotFoundException: No Activity found to handle Intent', 'لا يمكن فتح هذا الملف'],
  ['Something else', 'تعذّر فتح الملف'],
])('tells why a document was not opened: %s', async (message, title) => {
  // The message alone tells the two cases apart: one names a missing application and gets its own
  // title, the other falls back to the general one.
  show.mockRejectedValue(new Error(message));
  await open();
  expect(mocks.alert).toHaveBeenCalledWith(title, expect.any(String));
  expect(mocks.trackEvent).not.toHaveBeenCalled();
});

it('blames the connection when the server does not answer', async () => {
  // Null for the first two questions only; later ones get the default address again.
  engine.cachedUri.mockResolvedValueOnce(null).mockResolvedValueOnce(null);
  const unanswered = makeTransfer({ status: 'queued', errorCode: 'network' });
  engine.getDownloadState.mockResolvedValueOnce(unanswered).mockResolvedValueOnce(unanswered);
  await open();
  expect(giveUp).toHaveBeenCalled();
  expect(mocks.alert).toHaveBeenCalledWith('تعذّر فتح الملف', expect.stringContaining('الاتصال بالإنترنت'));
});

it('gives up at once on a document that is still on another device', async () => {
  engine.cachedUri.mockResolvedValueOnce(null);
  await open();
  // Waiting for bytes that nobody has uploaded could not end, so the download must not even be
  // started.
  expect(engine.ensureLocalBytes).not.toHaveBeenCalled();
  expect(giveUp).toHaveBeenCalled();
  expect(mocks.alert).toHaveBeenCalledWith('تعذّر فتح الملف', expect.stringContaining('على الجهاز الذي أضافه'));
});
