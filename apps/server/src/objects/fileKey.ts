import {
  APP_COLLECTIONS,
  objectPathOf,
  PATIENT_DOCUMENT_COLLECTION,
  PROFILE_PICTURE_COLLECTION,
} from '@quorvelane/domain/fileCollections';

/** A clinic or a person. */
export type FileOwner = { organization_id: string | null; owner_user_id: string | null };

/** The key of a file's object. Clinics have one collection and people another, whatever a row says. */
export const fileKey = (file: FileOwner & { id: string }): string =>
  objectPathOf(file, APP_COLLECTIONS[file.organization_id ? PATIENT_DOCUMENT_COLLECTION : PROFILE_PICTURE_COLLECTION]);

/**
 * The `cache-control` of an object. The browser's cache outlasts signing out, so only profile pictures are kept there.
 * Of patients' photos and papers the application keeps copies of its own.
 */
export const cachingOf = (key: string, maxAgeSeconds: number): string =>
  key.startsWith('user/') ? `private, max-age=${maxAgeSeconds}, immutable` : 'no-store';
