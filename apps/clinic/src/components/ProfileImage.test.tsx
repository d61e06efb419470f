/*
 * Renders profile pictures over a test database and checks which address the image gets: a blob on
 * this device, the server's signed address, or the empty image. The signing request and the
 * documents engine are fakes, whose answers come from maps and mocks that the tests fill. A test
 * writes the profile and its file with `give`, then renders; later changes to the database are
 * followed by `clinic.sync()`, and `arrive` announces a finished download. The maps, the tables
 * and the signing mock are shared, so they are emptied or reset between tests.
 */
import { act, cleanup, screen, waitFor } from '@testing-library/react';
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { system$ } from '../library/data/system';
import { EMPTY_IMAGE } from '../library/images/EMPTY_IMAGE';
import { isOfflineModeForced$ } from '../library/session/offline';
import { queryClient } from '../library/signedIn/queryClient';
import { Avatar } from './Avatar';
import { ProfileImage } from './ProfileImage';

/**
 * Has to be hoisted, because `vi.mock` is moved above the imports and its factory would otherwise
 * meet `sign` before it exists.
 */
const sign = vi.hoisted(() => vi.fn());
vi.mock('../library/api/trpc', () => ({ trpc: { images: { sign: { mutate: sign } } } }));

/** What the documents engine has on this device. */
const downloads = new Map<string, number>();
const listeners = new Set<() => void>();
/**
 * Asking for a download only records the call. Nothing arrives until a test calls `arrive`, so the
 * time before and after can be checked apart.
 */
const engine = {
  cachedUri: async (id: string) => (downloads.has(id) ? `blob:${id}` : null),
  requestDownload: vi.fn(async () => {}),
  getDownloadState: async (id: string) => {
    const updatedAt = downloads.get(id);
    return updatedAt === undefined ? null : { status: 'succeeded', updatedAt };
  },
  watch: (listener: () => void) => listeners.add(listener),
};
const ensureDocuments = vi.fn(async () => engine);
/** Pictures that can be read before the engine has started. */
const kept = new Map<string, string>();
/**
 * The file is entered before the listeners run, since one that asks for it at once must find it.
 * The time of the download is just a counter: the first file gets 0, a second one 1.
 */
const arrive = (id: string) =>
  act(async () => {
    downloads.set(id, downloads.size);
    for (const listener of listeners) listener();
  });

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeAll(async () => {
  clinic = await openTestClinic();
  const files = { attachments: { uri: async (key: string) => kept.get(key) ?? null } };
  // Replaces two members of the shared system object in place, so whatever asks it for the engine
  // or for kept files gets the fakes.
  Object.assign(system$.peek() as object, { ensureDocuments, files });
  // Has the client listen for the focus and the network coming back, until `unmount` at the end.
  queryClient.mount();
});
beforeEach(async () => {
  engine.requestDownload.mockClear();
  // Signing fails unless a test says otherwise, so no server address can appear by accident.
  sign.mockReset().mockRejectedValue(new Error('no such object'));
  await clinic.db.deleteFrom('user_profiles').execute();
  await clinic.db.deleteFrom('files').execute();
});
afterEach(() => {
  cleanup();
  queryClient.clear();
  downloads.clear();
  kept.clear();
});
afterAll(async () => {
  queryClient.unmount();
  await clinic.close();
});

/**
 * Replaces the profile but leaves the rows of earlier files. With null, the profile exists and
 * names no file.
 */
const give = async (fileId: string | null, upload_status: 'queued' | 'succeeded' = 'succeeded') => {
  await clinic.db.deleteFrom('user_profiles').execute();
  await clinic.insert('user_profiles', { id: 'profile', user_id: 'samer', avatar_file_id: fileId });
  if (fileId) await clinic.insert('files', { id: fileId, upload_status });
};
const shown = () => screen.getByTestId('face').getAttribute('src');

// Covers both ways to have no picture: a profile without a file, and no user at all.
it('sends no request for people without a picture', async () => {
  await give(null);
  await clinic.show(
    <>
      <ProfileImage userId="samer" testID="face" />
      <ProfileImage userId={null} />
    </>,
  );
  await clinic.sync();
  expect(shown()).toBe(EMPTY_IMAGE.uri);
  expect(sign).not.toHaveBeenCalled();
});

it('shows a picture that is on this device before the documents engine has started', async () => {
  ensureDocuments.mockClear();
  // The key is the folder followed by the id of the file that the profile names.
  kept.set('profile_picture/here', 'blob:here');
  await give('here');
  await clinic.show(<ProfileImage userId="samer" testID="face" />);
  await waitFor(() => expect(shown()).toBe('blob:here'));
  expect(ensureDocuments).not.toHaveBeenCalled();
});

it('shows the server’s picture until this device has its own', async () => {
  await give('new');
  sign.mockImplementation(async ({ fileId, width }) => ({ url: `https://server/${fileId}/${width}` }));
  await clinic.show(<ProfileImage userId="samer" testID="face" />);
  // The last part is the width that was asked for: 32 where no bucket is given.
  await waitFor(() => expect(shown()).toBe('https://server/new/32'));
  expect(engine.requestDownload).toHaveBeenCalledWith('new');
  await arrive('new');
  await waitFor(() => expect(shown()).toBe('blob:new'));
});

it('keeps the old picture until the new one has been uploaded', async () => {
  await arrive('old');
  await give('old');
  await clinic.show(<ProfileImage userId="samer" testID="face" />);
  await waitFor(() => expect(shown()).toBe('blob:old'));

  await give('newest', 'queued');
  await clinic.sync();
  // This request shows that the component already knows of the new file. Without waiting for it,
  // the old picture might be there only because nothing had been noticed yet.
  await waitFor(() => expect(engine.requestDownload).toHaveBeenCalledWith('newest'));
  expect(shown()).toBe('blob:old');
  expect(sign).not.toHaveBeenCalledWith(expect.objectContaining({ fileId: 'newest' }));

  sign.mockResolvedValue({ url: 'https://server/newest' });
  // Reaches each row in `files`, which changes nothing for the old one, as it has already
  // succeeded.
  await clinic.db.updateTable('files').set({ upload_status: 'succeeded' }).execute();
  await clinic.sync();
  await waitFor(() => expect(shown()).toBe('https://server/newest'));

  // Keeping the old picture holds only while a new one is on its way; once the profile names none,
  // it must go.
  await give(null);
  await clinic.sync();
  await waitFor(() => expect(shown()).toBe(EMPTY_IMAGE.uri));
});

it('loads the picture when the network returns', async () => {
  await give('face');
  isOfflineModeForced$.set(true);
  await clinic.show(<ProfileImage userId="samer" testID="face" />);
  // The first request fails by the default set before each test, so the picture is still empty
  // here.
  await waitFor(() => expect(sign).toHaveBeenCalled());
  expect(shown()).toBe(EMPTY_IMAGE.uri);
  // The answer has to be ready before the network returns, because that is what sets off the next
  // request.
  sign.mockResolvedValue({ url: 'https://server/face' });
  await act(async () => isOfflineModeForced$.set(false));
  await waitFor(() => expect(shown()).toBe('https://server/face'));
});

// No profile is given, so there is no picture to load, and the letter is the first one of سامر.
it('keeps the first letter of the name beneath the picture', async () => {
  await clinic.show(<Avatar name="سامر" userId="samer" />);
  expect(screen.getByText('س')).toBeTruthy();
});
