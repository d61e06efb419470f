/*
 * Runs `submitProfile` against a test database and checks what it stores, what it uploads and what
 * it returns. The third argument is the focus: undefined keeps the picture, a picture replaces it,
 * and null removes it. Document storage is replaced by a fake that records its calls in order, so
 * the tests can also check when a file is staged and sent.
 */
import { expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { submitProfile } from './submitProfile';

const RANA = { firstName: 'رنا', lastName: 'الحلبي', gender: 'female', title: 'dr' } as const;

/**
 * Opens a database with one profile that has a picture. Its first name differs from Rana's by one
 * letter, so a test can tell whether the name was overwritten.
 */
const openProfile = async ({ isFull = false } = {}) => {
  const { db } = await openTestDatabase();
  await db
    .insertInto('user_profiles')
    .values({ id: 'profile', user_id: 'rana', first_name: 'رنى', avatar_file_id: 'former' })
    .execute();
  const steps: string[] = [];
  const owner = {
    db,
    userId: 'rana',
    getSessionId: async () => 'this device',
    ensureDocuments: async () => ({
      stageUpload: async (_id: string, source: string) => {
        // Throws before recording a step, as when the file can't be stored on the device.
        if (isFull) throw new Error('The disk is full');
        steps.push(`staged ${source}`);
      },
      enqueueUpload: async (id: string) => {
        // Reads the file's row at the moment of sending. If the row weren't written yet, the step
        // would read "undefined" instead of "queued", so this also checks the order.
        const file = await db.selectFrom('files').where('id', '=', id).select('upload_status').executeTakeFirst();
        steps.push(`sending what is ${file?.upload_status}`);
      },
      cachedUri: async (id: string) => `stored/${id}`,
    }),
  };
  const read = async () => ({
    profile: await db.selectFrom('user_profiles').selectAll().executeTakeFirstOrThrow(),
    files: await db.selectFrom('files').selectAll().execute(),
  });
  return { owner, steps, read };
};

it('stores names, gender and title, and keeps the picture', async () => {
  const { owner, steps, read } = await openProfile();
  expect(await submitProfile(owner, RANA, undefined)).toBeNull();
  const { profile, files } = await read();
  // The form's "female" is stored as "f".
  expect(profile).toMatchObject({ first_name: 'رنا', gender: 'f', title: 'dr', avatar_file_id: 'former' });
  expect([files, steps]).toEqual([[], []]);
});

it('refers to a new picture in the profile, and uploads it', async () => {
  const { owner, steps, read } = await openProfile();
  const stored = await submitProfile(owner, RANA, { uri: 'blob:face', mimeType: 'image/webp' });
  const { profile, files } = await read();
  // The id is generated during the call, so it is taken from the profile and then expected in the
  // file's row, path and returned address.
  const id = profile.avatar_file_id;
  expect(files).toMatchObject([
    {
      id,
      organization_id: null,
      owner_user_id: 'rana',
      collection: 'profile_picture',
      storage_path: `user/rana/profile_picture/${id}`,
      mime_type: 'image/webp',
      upload_initiated_by_session_id: 'this device',
    },
  ]);
  expect(steps).toEqual(['staged blob:face', 'sending what is queued']);
  expect(stored).toBe(`stored/${id}`);
});

it('changes nothing if there is no space for a new picture', async () => {
  const { owner, read } = await openProfile({ isFull: true });
  await expect(submitProfile(owner, RANA, { uri: 'blob:face' })).rejects.toThrow('full');
  // The names are unchanged too, which shows that staging the picture comes before the first
  // lasting change to the database.
  expect(await read()).toMatchObject({ profile: { first_name: 'رنى', avatar_file_id: 'former' }, files: [] });
});

it('removes the picture', async () => {
  const { owner, read } = await openProfile();
  await submitProfile(owner, RANA, null);
  expect((await read()).profile).toMatchObject({ first_name: 'رنا', avatar_file_id: null });
});
