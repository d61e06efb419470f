export const PATIENT_DOCUMENT_COLLECTION = 'patient_document';
export const PROFILE_PICTURE_COLLECTION = 'profile_picture';

/** The largest file that is taken, by devices and by the server. */
export const MAX_UPLOAD_SIZE_BYTES = 50 * 1024 * 1024;

export type CollectionSpec = {
  id: string;
  bucket: string;
  /** Whose the files are: the clinic's (`organization_id`) or a person's (`owner_user_id`). */
  owner: 'organization' | 'user';
  /** Whether a file that is on a device stays there, however little room is left. */
  isPinnedByDefault: boolean;
};

/** The kinds of files that the application knows. */
export const APP_COLLECTIONS = {
  [PATIENT_DOCUMENT_COLLECTION]: {
    id: PATIENT_DOCUMENT_COLLECTION,
    bucket: 'patient_documents',
    owner: 'organization',
    isPinnedByDefault: false,
  },
  [PROFILE_PICTURE_COLLECTION]: {
    id: PROFILE_PICTURE_COLLECTION,
    bucket: 'profile_pictures',
    owner: 'user',
    isPinnedByDefault: true,
  },
} as const satisfies Record<string, CollectionSpec>;

export const collectionSpec = (id: string | null): CollectionSpec | null =>
  Object.hasOwn(APP_COLLECTIONS, id ?? '') ? APP_COLLECTIONS[id as keyof typeof APP_COLLECTIONS] : null;

/** Where a file's object lies in its bucket. The server goes by this, never by what a row says. */
export const objectPathOf = (
  file: { id: string; organization_id: string | null; owner_user_id: string | null },
  { id: collection, owner }: CollectionSpec,
): string =>
  owner === 'organization'
    ? `${file.organization_id}/${collection}/${file.id}`
    : `user/${file.owner_user_id}/${collection}/${file.id}`;
