/*
 * Checks what the image viewer shows while its source, its thumbnail or the full picture is
 * missing, damaged or late. The source hook is replaced by an object that each test fills before
 * it renders, while the fetching of the full picture runs against a stubbed engine and signer. The
 * tests send load and error events to the `img` elements themselves, and read the result from the
 * pictures and notices on the page.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { system$ } from '#/library/data/system';
import { isOfflineModeForced$ } from '#/library/session/offline';
import type { ExplorerDocument } from '#/records/documents/ExplorerDocument';
import { openTestClinic } from '#test/openTestClinic';
import type { ImageSource } from '../source/useImageSource';
import { createGalleryControl, GalleryControlProvider } from '../zoom/galleryControl';
import ImageViewer from './ImageViewer';

/**
 * Hoisted because `vi.mock` is moved above the imports, and its factory must find this object. The
 * hook reads `current` on each render, so a test can swap the source between renders.
 */
const source = vi.hoisted(() => ({ current: {} as ImageSource }));
vi.mock('../source/useImageSource', () => ({ useImageSource: () => source.current }));
/**
 * The address ends in the requested width, which shows a test what size was asked for.
 */
const sign = vi.hoisted(() => vi.fn(async ({ width }) => ({ url: `https://storage/${width}` })));
vi.mock('#/library/api/trpc', () => ({ trpc: { images: { sign: { mutate: sign } } } }));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  // The default is a picture that is ready and has no thumbnail. The spies are new for each test,
  // so their calls don't add up.
  const found = { status: 'ready', url: 'blob:page', isRemote: false, placeholder: null, errorKind: null } as const;
  source.current = { ...found, retry: vi.fn(), replace: vi.fn() };
});
// The offline switch is shared by the tests, so it has to be put back. Returning the promise makes
// Vitest wait until the clinic is closed.
afterEach(() => {
  isOfflineModeForced$.set(false);
  return clinic.close();
});

const show = (more = {}) =>
  clinic.show(<ImageViewer document={{ id: 'x-ray', name: 'x-ray', ...more } as ExplorerDocument} active />);
/**
 * In the order of the page, so a later picture lies over an earlier one.
 */
const pictures = () => [...document.querySelectorAll('img')].map(({ src }) => src);
/**
 * Fails the last picture, which is the one on top: with a thumbnail present, that is the picture
 * itself.
 */
const failToDraw = () =>
  act(async () => void fireEvent.error(document.querySelectorAll('img')[pictures().length - 1] as Element));

// There is no thumbnail to fall back on, so the failure counts as damage and the picture is taken
// away.
it('says that a damaged picture cannot be shown, and asks the source for another copy', async () => {
  await show();
  await failToDraw();
  expect(screen.getByText('تعذّر عرض الصورة')).toBeTruthy();
  expect(pictures()).toEqual([]);
  expect(source.current.replace).toHaveBeenCalledOnce();
});

// The type alone doesn't rule the picture out: it is tried first, and the other view comes after
// the failure.
it('offers another application for a picture whose type this device does not draw', async () => {
  await show({ mime_type: 'image/tiff' });
  expect(pictures()).toEqual(['blob:page']);
  await failToDraw();
  expect(screen.getByRole('button', { name: 'فتح في تطبيق آخر' })).toBeTruthy();
  expect(screen.queryByText('تعذّر عرض الصورة')).toBeNull();
});

const SMALL = 'صورة مصغّرة، والصورة الكاملة غير متاحة الآن';

// While the picture is still being drawn, the thumbnail lies below it without a notice. The notice
// appears once the thumbnail is all there is.
it('keeps the thumbnail when the picture itself cannot be drawn, and says that it is one', async () => {
  source.current.placeholder = 'data:image/png;base64,AAAA';
  await show();
  expect(pictures()).toEqual(['data:image/png;base64,AAAA', 'blob:page']);
  expect(screen.queryByText(SMALL)).toBeNull();
  await failToDraw();
  expect(pictures()).toEqual(['data:image/png;base64,AAAA']);
  expect(screen.queryByText('تعذّر عرض الصورة')).toBeNull();
  expect(screen.getByText(SMALL)).toBeTruthy();
});

// The viewer passes on a retry for the kind `network` alone; for a file that isn't on the device
// there is just the message.
it('offers a retry only where that can help', async () => {
  Object.assign(source.current, { status: 'error', url: null, errorKind: 'network' });
  const user = await show();
  await user.click(screen.getByRole('button', { name: 'إعادة المحاولة' }));
  expect(source.current.retry).toHaveBeenCalledOnce();
  source.current = { ...source.current, errorKind: 'offline-uncached' };
  await show();
  expect(screen.getByText('غير متاح دون إنترنت')).toBeTruthy();
  expect(screen.getAllByRole('button')).toHaveLength(1);
});

/** Enlarges an X-ray of which only a copy is here. `arrive` brings the file itself. */
const enlarge = async (mime_type = 'image/png') => {
  // The executor of a promise runs at once, so `arrive` is the real resolver by the time it is
  // returned.
  let arrive = () => {};
  const arrived = new Promise<void>((resolve) => (arrive = resolve));
  let uri: string | null = null;
  // The address stays null until `arrive` is called, so a test can look at the viewer while the
  // file is on its way.
  const ensureLocalBytes = vi.fn(async () => {
    await arrived;
    uri = 'blob:file';
  });
  const engine = {
    ensureLocalBytes,
    cachedUri: async () => uri,
    requestDownload: async () => {},
    getDownloadState: async () => null,
    listTransfers: async () => [],
    watch: () => () => {},
  };
  const files = { attachments: { uri: async () => uri } };
  // The stubs must be in place before the viewer is rendered and asks for them.
  Object.assign(system$.peek() as object, { files, ensureDocuments: async () => engine });
  const control = createGalleryControl(() => {});
  const document = { id: 'x-ray', file_id: 'file', mime_type, upload_status: 'succeeded' };
  await clinic.show(
    <GalleryControlProvider value={control}>
      <ImageViewer document={document as ExplorerDocument} active />
    </GalleryControlProvider>,
  );
  // Being shown isn't enough to fetch the file; the zoom command below is what starts it.
  expect(ensureLocalBytes).not.toHaveBeenCalled();
  act(() => control.send({ type: 'zoom', dir: 'in' }));
  return { arrive, ensureLocalBytes };
};

it('draws the file itself over the copy that is enlarged, and says until then that it is one', async () => {
  const { arrive } = await enlarge();
  await screen.findByText('صورة مصغّرة، والصورة الكاملة في الطريق');
  arrive();
  await waitFor(() => expect(pictures()).toEqual(['blob:page', 'blob:file']));
  // The file's `img` is on the page, but its load event hasn't come. The notice has to stay until
  // then, as the eye still sees the copy.
  expect(screen.getByText('صورة مصغّرة، والصورة الكاملة في الطريق')).toBeTruthy();
  fireEvent.load(document.querySelectorAll('img')[1] as Element);
  expect(screen.queryByText(/صورة مصغّرة/)).toBeNull();
});

it('says of an enlarged copy that there is no more without a network, and fetches the file once there is one', async () => {
  isOfflineModeForced$.set(true);
  const { arrive, ensureLocalBytes } = await enlarge();
  await screen.findByText(SMALL);
  // Offline, the enlarged copy stays alone and nothing is asked of the engine.
  expect([pictures(), ensureLocalBytes.mock.calls]).toEqual([['blob:page'], []]);
  // Resolved before the network returns, so the download finishes as soon as it is started.
  arrive();
  act(() => isOfflineModeForced$.set(false));
  await waitFor(() => expect(pictures()).toEqual(['blob:page', 'blob:file']));
});

// A TIFF takes another path: a rendition 2560 wide is signed for, and the file itself isn't
// downloaded.
it('draws the largest rendition over an enlarged TIFF, which most devices can’t draw themselves', async () => {
  const { ensureLocalBytes } = await enlarge('image/tiff');
  await waitFor(() => expect(pictures()).toEqual(['blob:page', 'https://storage/2560']));
  expect(ensureLocalBytes).not.toHaveBeenCalled();
});
