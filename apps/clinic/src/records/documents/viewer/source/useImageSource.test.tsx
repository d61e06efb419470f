/*
 * Runs `useImageSource` against a test clinic and real file storage, with only the signing of
 * addresses, `fetch` and, where needed, the engine and the network replaced. `Page` turns what the
 * hook returns into one word, which the tests wait for. `Pages` mounts the page in front and its
 * neighbours, as prefetching depends on both. The tests share one clinic and device, but each gets
 * its own user files, and the settings that they change are put back afterwards.
 */
import { act, cleanup, fireEvent, screen, waitFor } from '@testing-library/react';
import { TRPCClientError } from '@trpc/client';
import { useState } from 'react';
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import type { UserFiles } from '#/device/files/UserFiles';
import { network } from '#/device/network';
import { system$ } from '#/library/data/system';
import { makeNodeDevice } from '#/library/files/fixtures/makeNodeDevice';
import { isOfflineModeForced$ } from '#/library/session/offline';
import type { ExplorerDocument } from '#/records/documents/ExplorerDocument';
import { pause } from '#/utils/pause';
import { openTestClinic } from '#test/openTestClinic';
import { useImageSource } from './useImageSource';

/**
 * Hoisted because `vi.mock` is moved above the imports, and its factory needs `sign` by then.
 */
const sign = vi.hoisted(() => vi.fn());
vi.mock('#/library/api/trpc', () => ({ trpc: { images: { sign: { mutate: sign } } } }));

const device = makeNodeDevice();
let files: UserFiles;
let clinic: Awaited<ReturnType<typeof openTestClinic>>;
let answer: () => Response;

beforeAll(async () => {
  clinic = await openTestClinic();
});
beforeEach(() => {
  files = device.openUserFiles(crypto.randomUUID());
  // The hook takes its files from the system, so the new, empty ones are put into the object that
  // is already there.
  Object.assign(system$.peek() as object, { files });
  sign.mockReset().mockImplementation(async ({ fileId }) => ({ url: `https://storage/${fileId}` }));
  answer = () => new Response('a picture', { headers: { 'content-type': 'image/webp' } });
  // `answer` is looked up at each request, so a test can replace it after this.
  vi.stubGlobal('fetch', async () => answer());
});
afterEach(() => {
  cleanup();
  isOfflineModeForced$.set(false);
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});
afterAll(async () => {
  await clinic.close();
  await device.remove();
});

/**
 * The bytes are no real picture: nothing here draws them.
 */
const put = async (kind: 'attachments' | 'renditions', key: string) =>
  new Response('pixels').body?.pipeTo(await files[kind].writable(key));

const makeDocument = async (thumbnail_base64: string | null): Promise<ExplorerDocument> => {
  const document = { id: crypto.randomUUID(), file_id: crypto.randomUUID() };
  await clinic.insert('patient_documents', { ...document, thumbnail_base64 });
  // Null without a thumbnail. With a width, the hook would go on loading after a failure, to wait
  // for the thumbnail, and report no error.
  const thumbnail_width = thumbnail_base64 && 220;
  return { ...document, thumbnail_width, upload_status: 'succeeded' } as ExplorerDocument;
};

/** Writes in a word which source the picture has. A double click stands for a picture that could not be drawn. */
function Page({ document, isInFront }: { document: ExplorerDocument; isInFront: boolean }) {
  const { status, url, isRemote, errorKind, placeholder, replace } = useImageSource(document, isInFront);
  // A rendition that was fetched and kept also has a file address, so `isRemote` tells it from a
  // copy that was there before. An address of the storage is written out as it is, which shows
  // that keeping the picture failed.
  const kept = url?.startsWith('file:') ? (isRemote ? 'fetched' : 'local') : url;
  // The hook passes the thumbnail off as a ready picture when all else fails; only the equal
  // address gives it away.
  const shown = url && url === placeholder ? 'thumbnail' : kept;
  return (
    <output aria-label={document.id} onDoubleClick={replace}>
      {shown ?? errorKind ?? status}
    </output>
  );
}

/** As the gallery draws them: the page in front and its neighbours. */
function Pages({ documents }: { documents: ExplorerDocument[] }) {
  // A click turns to the next page. With three documents, the third is mounted only after the
  // first click.
  const [index, setIndex] = useState(0);
  return (
    <button type="button" onClick={() => setIndex(index + 1)}>
      {documents.map((document, at) =>
        Math.abs(at - index) > 1 ? null : <Page key={document.id} document={document} isInFront={at === index} />,
      )}
    </button>
  );
}

const look = (document: ExplorerDocument) => screen.getByLabelText(document.id).textContent;

/**
 * Returns a function, to serve as `when`. Without a code, the hook takes the refusal for a plain
 * failure and doesn't try the original.
 */
const refuse = (code?: string) => () =>
  sign.mockRejectedValue(Object.assign(new TRPCClientError('refused'), { data: { code } }));
const sendPage = () => {
  answer = () => new Response('<html>', { headers: { 'content-type': 'text/html' } });
};
const goOffline = () => isOfflineModeForced$.set(true);

type Given = {
  has?: 'attachments' | 'renditions';
  thumbnail?: string;
  upload_status?: 'processing';
  when?: () => void;
};

it.each<[string, string, Given]>([
  ['the original', 'local', { has: 'attachments' }],
  ['a rendition from last time', 'local', { has: 'renditions', when: goOffline }],
  ['nothing, online', 'fetched', {}],
  ['nothing, offline', 'offline-uncached', { when: goOffline }],
  ['the small picture, offline', 'thumbnail', { thumbnail: 'AAAA', when: goOffline }],
  ['the small picture, the server fails', 'thumbnail', { thumbnail: 'AAAA', when: refuse() }],
  ['nothing, the server fails', 'network', { when: refuse() }],
  ['nothing, the file is still on its way to the server', 'elsewhere', { upload_status: 'processing' }],
  ['nothing, the network answers with a page of its own', 'network', { when: sendPage }],
])('the device has %s: the outcome is "%s"', async (_name, expected, { has, thumbnail, when, ...more }) => {
  const document = { ...(await makeDocument(thumbnail ?? null)), ...more };
  // Originals are filed under their collection, renditions under the bare id of the file.
  const key = has === 'attachments' ? `patient_document/${document.file_id}` : `${document.file_id}`;
  if (has) await put(has, key);
  // Comes before the first render, so that the first read already meets these conditions.
  when?.();
  await clinic.show(<Pages documents={[document]} />);
  await waitFor(() => expect(look(document)).toBe(expected));
  // A copy that is read in time, or a file that the server doesn't have yet, must cost no request.
  if (has || more.upload_status) expect(sign).not.toHaveBeenCalled();
  // Only pictures are kept.
  const kept = await files.renditions.list();
  expect(kept).toEqual(expected === 'fetched' || has === 'renditions' ? [document.file_id] : []);
});

it('fetches the original where the server can make no rendition of it, as of an X-ray in BMP', async () => {
  const document = await makeDocument('AAAA');
  const fileId = document.file_id ?? '';
  const key = `patient_document/${fileId}`;
  // Stands in for the engine: `ensureLocalBytes` writes the original where `readLocalDisplayUri`
  // looks for it afterwards.
  const engine = {
    cachedUri: async () => ((await files.attachments.stat(key)) ? 'here' : null),
    requestDownload: async () => {},
    getDownloadState: async () => null,
    ensureLocalBytes: () => put('attachments', key),
  };
  Object.assign(system$.peek() as object, { ensureDocuments: async () => engine });
  refuse('UNPROCESSABLE_CONTENT')();
  await clinic.show(<Pages documents={[document]} />);
  // It counts as fetched although it is read from the device, since it came by way of
  // `readRemote`.
  await waitFor(() => expect(look(document)).toBe('fetched'));
  expect(await files.renditions.list()).toEqual([]);
});

it('fetches a rendition of a file that is here, but can’t be drawn, as a TIFF in browsers', async () => {
  const document = await makeDocument(null);
  await put('attachments', `patient_document/${document.file_id}`);
  isOfflineModeForced$.set(true);
  await clinic.show(<Pages documents={[document]} />);
  await waitFor(() => expect(look(document)).toBe('local'));
  // Calls `replace`, which makes the hook pass over the original and look for a rendition.
  fireEvent.doubleClick(screen.getByLabelText(document.id));
  // `waitFor` could pass on the picture from before the click, so the second read gets time to
  // end.
  await act(() => pause(50));
  // There is only the file itself, which another application may open.
  expect(look(document)).toBe('local');
  // Being offline is part of the query's key, so this alone starts a new read, which may now ask
  // the server.
  await act(async () => isOfflineModeForced$.set(false));
  await waitFor(() => expect(look(document)).toBe('fetched'));
});

it('prefetches the next picture after the one in front, but not over mobile data', async () => {
  const [first, second, third] = [await makeDocument(null), await makeDocument(null), await makeDocument(null)];
  let send = (_answer: { url: string }) => {};
  // Holds back the first signing until `send` is called, so the picture in front stays awaited.
  sign.mockImplementationOnce(() => new Promise((resolve) => (send = resolve)));
  const asked = () => sign.mock.calls.map(([{ fileId }]) => fileId);

  const user = await clinic.show(<Pages documents={[first, second, third]} />);
  await waitFor(() => expect(asked()).toEqual([first.file_id]));
  // Time in which the neighbour could ask, if it didn't wait.
  await act(() => pause(50));
  expect(asked()).toEqual([first.file_id]);
  await act(async () => send({ url: 'https://storage/first' }));
  await waitFor(() => expect(look(second)).toBe('fetched'));

  // `whenDue` reads the network anew for each picture, so this affects the third, which isn't
  // mounted yet.
  vi.spyOn(network, 'read').mockResolvedValue({ isReachable: true, isCellular: true });
  await user.click(screen.getByRole('button'));
  await act(() => pause(50));
  // Now a neighbour, it waits although no picture in front is being fetched.
  expect(look(third)).toBe('loading');
  // In front, it is itself awaited, and mobile data no longer holds it back.
  await user.click(screen.getByRole('button'));
  await waitFor(() => expect(look(third)).toBe('fetched'));
});
