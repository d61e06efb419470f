/*
 * Checks sharing with fake `share` and `canShare` functions placed on the browser's `navigator`.
 * Each test renders the hook, passes rows to it, and looks at the files that arrived, the alerts
 * and the tracked events. The rule behind most cases is that an event is tracked only once the
 * sheet has taken the files.
 */
import { renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { AlertButton } from '#/device/alert';
import { useShareDocuments } from './useShareDocuments';

const mocks = vi.hoisted(() => ({
  alert: vi.fn<(title: string, message?: string, buttons?: AlertButton[]) => void>(),
  trackEvent: vi.fn(),
  system: {},
}));
vi.mock('#/library/data/liveQueries', () => ({ useSystem: () => mocks.system }));
vi.mock('#/components/alert/useConfirm', () => ({ useAlert: () => mocks.alert }));
vi.mock('#/library/tracking/useTracking', () => ({ useTracking: () => mocks }));

const share = vi.fn<(data: { files: File[] }) => Promise<void>>();
const photo = { id: 'photo', name: 'قبل المعالجة.jpg', file_id: 'photo-file', mime_type: 'image/jpeg' };
/**
 * Keeps the photo's file id; the type is what makes `canShare` refuse it.
 */
const model = { ...photo, id: 'model', name: 'الفك العلوي.stl', mime_type: 'model/stl' };
/**
 * The hook tells errors apart by name, so a plain error with the right name is enough.
 */
const named = (name: string) => Object.assign(new Error(name), { name });

beforeEach(() => {
  // Drops the rejections of the test before. `share` then returns undefined, which counts as
  // success until a test says otherwise.
  vi.resetAllMocks();
  // A `data:` address carries its content in itself and needs no server.
  const address = async () => 'data:,content';
  mocks.system = {
    ensureDocuments: async () => ({ cachedUri: address, stagedUri: address, ensureLocalBytes: async () => {} }),
  };
  // As browsers do it: pictures yes, models no.
  const canShare = ({ files }: { files: File[] }) => files.every(({ type }) => type.startsWith('image/'));
  Object.assign(navigator, { share, canShare });
});
afterEach(() => {
  // `navigator` outlives a test, so what was added to it is taken off again.
  for (const name of ['share', 'canShare']) Reflect.deleteProperty(navigator, name);
});

const renderSharing = () => renderHook(() => useShareDocuments('patient')).result.current;

it('shares the file under its name', async () => {
  const { canShare, share: begin } = renderSharing();
  expect([canShare(1), canShare(2)]).toEqual([true, false]);
  // The second row has no file and is left out, which leaves one file to share and one event to
  // track.
  await begin([photo, { ...photo, file_id: null }]);
  const [file] = share.mock.calls[0]?.[0].files ?? [];
  expect([file?.name, file?.type]).toEqual(['قبل المعالجة.jpg', 'image/jpeg']);
  expect(mocks.trackEvent.mock.calls).toEqual([['document:shared', { patientId: 'patient', documentId: 'photo' }]]);
  expect(mocks.alert).not.toHaveBeenCalled();
});

it('asks for another press when the browser refuses to share so long after the first one', async () => {
  // Refuses only the first time; the press on the alert's button then succeeds.
  share.mockRejectedValueOnce(named('NotAllowedError'));
  await renderSharing().share([photo]);
  expect(mocks.trackEvent).not.toHaveBeenCalled();
  const [, , buttons] = mocks.alert.mock.calls[0] ?? [];
  buttons?.find(({ text }) => text === 'مشاركة')?.onPress?.();
  // The button's handler returns nothing to await, so the test has to poll for the event.
  await vi.waitFor(() => expect(mocks.trackEvent).toHaveBeenCalledTimes(1));
  expect(share).toHaveBeenCalledTimes(2);
});

// The columns are the case, the rows, the name of the error that `share` rejects with, and the
// alert's text. Undefined means that no alert may appear: a user who closes the sheet knows it.
it.each([
  ['a closed sheet', [photo], 'AbortError', undefined],
  ['a failure', [photo], 'DataError', 'حاول مرة أخرى.'],
  ['a type that browsers refuse', [model], '', 'لا يشارك هذا المتصفّح ملفات من هذا النوع. يمكن تنزيل الملف ثم إرساله.'],
  ['several documents', [photo, photo], '', 'حاول مرة أخرى.'],
  ['documents without a file', [{ ...photo, file_id: null }], '', 'لا يوجد ملف لمشاركته.'],
])('after %s says what there is to say, and tracks nothing', async (_what, documents, error, message) => {
  share.mockRejectedValue(named(error));
  await renderSharing().share(documents);
  expect(mocks.alert.mock.calls.map(([, text]) => text)).toEqual(message ? [message] : []);
  expect(mocks.trackEvent).not.toHaveBeenCalled();
});

it('is not offered by browsers that share no files', () => {
  // Without `canShare` there is no way to ask about files, so even a single one is refused.
  Reflect.deleteProperty(navigator, 'canShare');
  expect(renderSharing().canShare(1)).toBe(false);
});
