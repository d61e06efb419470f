import { APP_COLLECTIONS, objectPathOf, PROFILE_PICTURE_COLLECTION } from '@quorvelane/domain/fileCollections';
import { GENDER_LETTERS, type SpokenGender } from '@quorvelane/domain/spokenGender';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import type { AvatarPicture } from '#/library/images/avatarImage';
import type { HonorificTitle } from '#/records/team/honorifics';
import { createId } from '#/utils/createId';

export type ProfileFormValues = {
  firstName: string;
  lastName: string;
  gender: SpokenGender | null;
  title: HonorificTitle | null;
  /** Null once it is removed; undefined if there is none. */
  image: AvatarPicture | null | undefined;
};

type Owner = {
  db: Kysely<ClinicDatabase>;
  userId: string;
  /** The id by which the file's row names this device as the one that uploads the picture. */
  getSessionId: () => Promise<string>;
  ensureDocuments: () => Promise<{
    stageUpload: (fileId: string, source: string, collection: string) => Promise<unknown>;
    enqueueUpload: (fileId: string) => Promise<unknown>;
    cachedUri: (fileId: string) => Promise<string | null>;
  }>;
};

const collection = APP_COLLECTIONS[PROFILE_PICTURE_COLLECTION];

/**
 * Stores the user's profile in the device's database. `image` is a new picture, null to remove it, or undefined to keep
 * it. Resolves with the URI of the device's own copy of a new picture.
 */
export const submitProfile = async (
  { db, userId, getSessionId, ensureDocuments }: Owner,
  { firstName, lastName, gender, title }: Omit<ProfileFormValues, 'image'>,
  image: AvatarPicture | null | undefined,
): Promise<string | null> => {
  const file = image && { id: createId(), organization_id: null, owner_user_id: userId };
  const documents = file && (await ensureDocuments());
  // Before the rows are written: a profile must not refer to a picture that could not be stored.
  if (file) await documents?.stageUpload(file.id, image.uri, collection.id);
  const sessionId = file && (await getSessionId());
  const now = new Date().toISOString();
  await db.transaction().execute(async (tx) => {
    if (file) {
      await tx
        .insertInto('files')
        .values({
          ...file,
          collection: collection.id,
          storage_provider: 'supabase',
          storage_bucket: collection.bucket,
          storage_path: objectPathOf(file, collection),
          mime_type: image.mimeType ?? 'application/octet-stream',
          upload_status: 'queued',
          upload_initiated_by_session_id: sessionId,
          created_at: now,
          updated_at: now,
        })
        .execute();
    }
    await tx
      .updateTable('user_profiles')
      .set({
        first_name: firstName,
        last_name: lastName,
        gender: GENDER_LETTERS[gender ?? ''] ?? null,
        title,
        ...(image !== undefined && { avatar_file_id: file?.id ?? null }),
        updated_at: now,
      })
      .where('user_id', '=', userId)
      .execute();
  });
  if (!file || !documents) return null;
  await documents.enqueueUpload(file.id);
  return documents.cachedUri(file.id);
};
