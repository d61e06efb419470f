/*
 * Drives the profile procedures through a running test server and reads the stored rows directly
 * to see what was kept. The picture test follows the whole path: plan an upload, PUT the bytes to
 * the address given, then complete it. The tests share the server but make their own people, so
 * none leans on another's rows.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { startTestServer, type TestPerson, type TestServer } from '../test/startTestServer.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());

const profileOf = ({ userId }: TestPerson) => server.services.rows.find('user_profiles', { user_id: userId })[0];

const HUDA = { firstName: 'هدى', lastName: 'المصري', gender: 'female', title: 'dr' } as const;

it('stores what people say of themselves, as all profiles have it', async () => {
  const huda = await server.makePerson();
  await huda.api.profile.upsert.mutate(HUDA);
  // The store holds the letter 'f', while `get` below answers 'female' again: both directions are
  // checked.
  expect(profileOf(huda)).toMatchObject({ first_name: 'هدى', last_name: 'المصري', gender: 'f', title: 'dr' });
  expect(await huda.api.profile.get.query()).toEqual(HUDA);
  // Each replaces one field of HUDA. The blank last name is trimmed to nothing and so falls short
  // of one character.
  for (const wrong of [{ firstName: 'ه'.repeat(10_000) }, { lastName: ' ' }]) {
    await expect(huda.api.profile.upsert.mutate({ ...HUDA, ...wrong })).rejects.toMatchObject({
      data: { code: 'BAD_REQUEST' },
    });
  }
});

it('puts a picture that was sent on the profile of its sender, and of nobody else', async () => {
  const [huda, sami] = await Promise.all([server.makePerson(), server.makePerson()]);
  const photo = Buffer.from('a picture');
  const content = { sizeBytes: photo.length, contentType: 'image/webp' };
  const { fileId, url } = await huda.api.profile.initAvatarUpload.mutate(content);
  // Nothing has been sent to the address yet, so there is no picture to complete.
  await expect(huda.api.profile.completeAvatarUpload.mutate({ fileId })).rejects.toThrow('NOT_FOUND');

  const sent = await fetch(url, { method: 'PUT', headers: { 'content-type': 'image/webp' }, body: photo });
  expect(sent.status).toBe(200);
  // Tried before the owner completes it, while the file is already there: only the person differs.
  await expect(sami.api.profile.completeAvatarUpload.mutate({ fileId })).rejects.toThrow('NOT_FOUND');
  await huda.api.profile.completeAvatarUpload.mutate({ fileId });
  // The first answer may have been lost.
  await huda.api.profile.completeAvatarUpload.mutate({ fileId });
  expect(profileOf(huda)?.avatar_file_id).toBe(fileId);
  // Also needs a profile row to exist, since undefined would not pass as null.
  expect(profileOf(sami)?.avatar_file_id).toBeNull();
  expect(server.services.rows.read('files', fileId)).toMatchObject({
    owner_user_id: huda.userId,
    mime_type: 'image/webp',
    upload_status: 'succeeded',
    size_bytes: photo.length,
  });
});

// Two refused types at a small size, then an accepted kind of picture with 52,428,800 bytes.
it.each([
  { sizeBytes: 100, contentType: 'text/html' },
  { sizeBytes: 100, contentType: 'image/svg+xml' },
  { sizeBytes: 50 * 1024 * 1024, contentType: 'image/png' },
])('takes no picture of $sizeBytes bytes as $contentType', async (content) => {
  const { api } = await server.makePerson();
  await expect(api.profile.initAvatarUpload.mutate(content)).rejects.toMatchObject({ data: { code: 'BAD_REQUEST' } });
});
