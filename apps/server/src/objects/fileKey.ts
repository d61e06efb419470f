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

/**
 * How long a browser may keep an object in its cache, which outlasts signing out: faces only. Of patients' photos and
 * papers the application keeps copies of its own.
 */
export const cachingOf = (key: string, maxAgeSeconds: number): string =>
  key.startsWith('user/') ? `private, max-age=${maxAgeSeconds}, immutable` : 'no-store';
