/*
 * Runs `useFileIngestion` together with its sheet in a test clinic, and offers it files made of a
 * few bytes. `open` shows the screen and returns the means to offer files and to see what reached
 * `upload`; `freed` collects the names of files that were let go. Both the clinic and `freed` are
 * new for each test. Later tests hold back a promise, to leave the screen or offer more files
 * while work is still going on.
 */
import { act, cleanup, screen, waitFor } from '@testing-library/react';
import { router } from 'expo-router';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { SkippedFilesLayer } from './SkippedFilesLayer';
import { toUploadedFile, type UploadRejection } from './UploadedFile';
import { useFileIngestion } from './useFileIngestion';

const JPEG = [0xff, 0xd8, 0xff, 0xe0];
const PNG = [0x89, 0x50, 0x4e, 0x47];
const PAGE = [...new TextEncoder().encode('<!doctype html><script>')];

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
let freed: string[];
beforeEach(async () => {
  clinic = await openTestClinic();
  freed = [];
});
afterEach(() => clinic.close());

/**
 * Unless told otherwise, a file begins like a JPEG and comes without a type, so a test names only
 * what is special about it.
 */
const offer = (name: string, bytes: number[] = JPEG, mimeType: string | null = null) =>
  toUploadedFile({
    name,
    address: `blob:${name}`,
    mimeType,
    size: bytes.length,
    readStart: async (length) => new Uint8Array(bytes.slice(0, length)),
    letGo: () => freed.push(name),
  });

type Ingestion = ReturnType<typeof useFileIngestion>;
type Upload = Parameters<typeof useFileIngestion>[0];

/**
 * Null means that the device doesn't tell its free space, so validation refuses no file for lack
 * of it.
 */
const getFreeBytes = async () => null;
/**
 * Hands `ingest` out of React on each render, so that a test can call it as a screen would.
 */
function Tab({ upload, tell }: { upload: Upload; tell: (ingest: Ingestion['ingest']) => void }) {
  const { ingest, skipped } = useFileIngestion(upload, { getFreeBytes });
  tell(ingest);
  return <SkippedFilesLayer {...skipped} />;
}

/** `reject` says which of the files can't be kept. */
const open = async (reject: (names: string[]) => UploadRejection[] | Promise<UploadRejection[]> = () => []) => {
  // Stores nothing: it records the files of each call and resolves to what `reject` makes of their
  // names, by default to no rejections.
  const upload = vi.fn<Upload>(async (files) => reject(files.map(({ name }) => name)));
  // Replaced at the first render. `ingest` below reads the variable only when it is called, and so
  // finds the hook's function.
  let take: Ingestion['ingest'] = () => {};
  const tell = (ingest: Ingestion['ingest']) => {
    take = ingest;
  };
  const user = await clinic.show(<Tab upload={upload} tell={tell} />);
  const added = () => upload.mock.calls.map(([files]) => files.map(({ name }) => name));
  // The hook's `ingest` returns before its work is done, so tests still have to wait for what they
  // expect, even after `act`.
  return { user, upload, added, ingest: (...files: Parameters<typeof take>[0]) => act(async () => take(files)) };
};

it('adds acceptable files at once, each picture with its real type', async () => {
  const { ingest, upload } = await open();
  await ingest(offer('a.jpg'), offer('b.jpg', PNG));
  await waitFor(() => expect(upload).toHaveBeenCalled());
  // `b.jpg` holds the first bytes of a PNG: its content decides, not its name.
  expect(upload.mock.calls[0]?.[0]).toMatchObject([{ mimeType: 'image/jpeg' }, { mimeType: 'image/png' }]);
  expect(screen.queryByText('ملفات لن تُضاف')).toBeNull();
});

it('says which files are left out, and why, before it adds the others', async () => {
  const { ingest, added, user } = await open();
  const drawing = offer('drawing.svg', PAGE, 'image/svg+xml');
  // Only `a.jpg` is acceptable. `page.jpg` is HTML under a picture's name, `empty.pdf` has no
  // bytes, and the drawing has a type that isn't supported.
  await ingest(offer('a.jpg'), offer('page.jpg', PAGE), offer('empty.pdf', []), drawing);
  await screen.findByText('سيُرفع ملف واحد، وستُتخطّى الملفات التالية:');
  for (const reason of ['الملف تالف، أو ليس صورة', 'الملف فارغ', 'نوع غير مدعوم']) screen.getByText(reason);
  // Refused files are let go as soon as they are judged. `a.jpg` is neither added nor freed: it
  // waits for the user's answer.
  expect([added(), freed.toSorted()]).toEqual([[], ['drawing.svg', 'empty.pdf', 'page.jpg']]);
  await user.click(screen.getByText('متابعة رفع ملف واحد'));
  expect(added()).toEqual([['a.jpg']]);
});

/**
 * One byte for each sign, which holds for codes up to 255 only, as in the beginnings below.
 */
const textBytes = (text: string) => [...text].map((sign) => sign.charCodeAt(0));

// `IMG_1.jpg` is refused in spite of its name, and `IM000001` has no extension that could tell
// what it is. A film gets the plain label, as there is no advice for it.
it.each([
  ['IMG_1.jpg', '\0\0\0\x18ftypheic', 'نوع غير مدعوم. يمكن حفظ الصورة بصيغة JPEG ثم إضافتها.'],
  ['photo.avif', '\0\0\0\x1cftypavif', 'نوع غير مدعوم. يمكن حفظ الصورة بصيغة JPEG ثم إضافتها.'],
  ['IM000001', `${'\0'.repeat(128)}DICM`, 'نوع غير مدعوم. يمكن حفظ الصورة في برنامج الأشعة بصيغة JPEG ثم إضافتها.'],
  ['film.mp4', '\0\0\0\x18ftypisom', 'نوع غير مدعوم'],
])('refuses %s, with advice where there is any', async (name, start, advice) => {
  const { ingest, upload } = await open();
  await ingest(offer(name, textBytes(start)));
  await screen.findByText(advice);
  expect(upload).not.toHaveBeenCalled();
});

it('adds nothing when the user cancels, and frees all files', async () => {
  const { ingest, added, user } = await open();
  await ingest(offer('a.jpg'), offer('film.mp4'));
  await user.click(await screen.findByText('إلغاء'));
  // `film.mp4` was let go when it was judged, `a.jpg` only by the cancelling: the sheet had held
  // it until then.
  expect([added(), freed.toSorted()]).toEqual([[], ['a.jpg', 'film.mp4']]);
});

it('offers the storage page on a full device, but not while other files can still be added', async () => {
  const push = vi.spyOn(router, 'push');
  // Every file that reaches `upload` fails for lack of space. The first sheet is about the film
  // alone, with `a.jpg` waiting; the second comes from the failed upload, with nothing left to
  // add, and so can offer the storage page.
  const { ingest, user } = await open((names) => names.map((name) => ({ name, reason: 'device_storage_full' })));
  await ingest(offer('a.jpg'), offer('film.mp4'));
  await user.click(await screen.findByText('متابعة رفع ملف واحد'));
  await user.click(await screen.findByText('تحرير مساحة'));
  expect(push.mock.calls).toEqual([['/settings/storage', { withAnchor: true }]]);
  expect(screen.queryByText('ملفات لن تُضاف')).toBeNull();
});

it('keeps files that wait for the user when an earlier choice reports a failure', async () => {
  // Assigned once `upload` is called with `slow.jpg`; from then on the test decides when that
  // upload ends.
  let fail!: (rejected: UploadRejection[]) => void;
  const { ingest, added, user } = await open((names) =>
    names.includes('slow.jpg') ? new Promise((resolve) => (fail = resolve)) : [],
  );
  await ingest(offer('slow.jpg'), offer('good.jpg'));
  // The first choice is still being uploaded. This one opens the sheet for the film, and `a.jpg`
  // is held.
  await ingest(offer('a.jpg'), offer('film.mp4'));
  await screen.findByText('film.mp4');
  // The failure joins the open sheet instead of replacing it. The count of held files stays 1, so
  // the button for going on is still there.
  await act(async () => fail([{ name: 'slow.jpg', reason: 'stage_failed' }]));
  screen.getByText('slow.jpg');
  await user.click(screen.getByText('متابعة رفع ملف واحد'));
  // `a.jpg` is added once, and the files of the first choice are not sent again.
  expect(added()).toEqual([['slow.jpg', 'good.jpg'], ['a.jpg']]);
});

it('adds the acceptable files also if the screen was left before all were examined', async () => {
  let examine!: (start: Uint8Array) => void;
  const { ingest, added } = await open();
  // Its first bytes don't arrive before `examine` is called, which keeps the whole choice waiting
  // in the examination.
  const slow = { ...offer('a.jpg'), readStart: () => new Promise<Uint8Array>((resolve) => (examine = resolve)) };
  await ingest(slow, offer('film.mp4'));
  await waitFor(() => expect(examine).toBeDefined());
  // Unmounts the screen, so the hook finds itself gone when the examination ends.
  cleanup();
  const user = await clinic.show(null);
  await act(async () => examine(new Uint8Array(JPEG)));
  await screen.findByText('film.mp4: نوع غير مدعوم');
  // Nobody is left to confirm, so `a.jpg` is added without a question and the film is told of in
  // an alert.
  expect(added()).toEqual([['a.jpg']]);
  await user.click(screen.getByRole('button', { name: 'حسنًا' }));
});

it('tells of a failure also after the screen was left', async () => {
  let fail!: (rejected: UploadRejection[]) => void;
  const { ingest, added } = await open(() => new Promise((resolve) => (fail = resolve)));
  await ingest(offer('a.jpg'));
  // The upload must have begun before the screen is left: the hook looks whether it is gone only
  // after `upload` has resolved, and then chooses the alert over the sheet.
  await waitFor(() => expect(added()).toHaveLength(1));
  cleanup();
  await clinic.show(null);
  await act(async () => fail([{ name: 'a.jpg', reason: 'device_storage_full' }]));
  await screen.findByText('a.jpg: لا توجد مساحة كافية على هذا الجهاز');
});
