import { randomUUID } from 'node:crypto';
import { APP_COLLECTIONS, objectPathOf, PROFILE_PICTURE_COLLECTION } from '@quorvelane/domain/fileCollections';
import { fileKey } from '../objects/fileKey.ts';
import { storedObjectsOf } from '../objects/storedObjects.ts';
import { takeRoom } from '../objects/takeRoom.ts';
import { ApiError } from '../procedures/ApiError.ts';
import type { Services } from '../services.ts';
import { applyChange } from '../sync/applyChange.ts';
import { saveProfile } from './saveProfile.ts';

/** Small enough for an upload in one part, which needs one address. */
export const MAX_AVATAR_BYTES = 5 * 1024 * 1024;

const collection = APP_COLLECTIONS[PROFILE_PICTURE_COLLECTION];

/** The picture as its owner's file. Its key follows from that, so an id never leads to somebody else's picture. */
const pictureOf = (userId: string, id: string) => ({ id, organization_id: null, owner_user_id: userId });

export const planAvatarUpload = async (
  services: Services,
  userId: string,
  content: { sizeBytes: number; contentType: string },
  origin: string,
): Promise<{ fileId: string; url: string }> => {
  const fileId = randomUUID();
  const picture = pictureOf(userId, fileId);
  takeRoom(services, userId, picture, content.sizeBytes);
  const plan = await services.objects.planUpload(picture, content, origin);
  const url = plan.mode === 'single' ? plan.url : plan.parts[0]?.url;
  if (!url) throw new ApiError('INTERNAL_SERVER_ERROR');
  return { fileId, url };
};

/**
 * Puts a picture that has arrived on the user's profile. The one before stays, as when it is replaced on the profile
 * page: devices may still show it.
 */
export const takeAvatar = async (services: Services, userId: string, fileId: string): Promise<void> => {
  const { objects, rows, store } = services;
  const picture = pictureOf(userId, fileId);
  const key = fileKey(picture);
  const stored = storedObjectsOf(store);
  // A bucket doesn't tell the server that the part has arrived.
  const [upload] = stored.findUploadsOf(key);
  if (upload) await objects.completeUpload(picture, upload.id);
  const object = stored.find(key);
  if (!object) throw new ApiError('NOT_FOUND');

  store.transaction(() => {
    if (!rows.read('files', fileId)) {
      const now = new Date().toISOString();
      const row = {
        ...picture,
        collection: collection.id,
        storage_provider: 'supabase',
        storage_bucket: collection.bucket,
        storage_path: objectPathOf(picture, collection),
        mime_type: object.content_type,
        num_retries: 0,
        created_at: now,
        updated_at: now,
      };
      applyChange(services, null, { table: 'files', id: fileId, row });
    }
    saveProfile(services, userId, { avatar_file_id: fileId });
  });
};
