import {
  APP_COLLECTIONS,
  objectPathOf,
  PATIENT_DOCUMENT_COLLECTION,
  PROFILE_PICTURE_COLLECTION,
} from '@quorvelane/domain/fileCollections';

/** A clinic or a person. */
export type FileOwner = { organization_id: string | null; owner_user_id: string | null };

/** The object of a file. Clinics have one collection and people another, whatever a row says. */
export const fileKey = (file: FileOwner & { id: string }): string =>
  objectPathOf(file, APP_COLLECTIONS[file.organization_id ? PATIENT_DOCUMENT_COLLECTION : PROFILE_PICTURE_COLLECTION]);
