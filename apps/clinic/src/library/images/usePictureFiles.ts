import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { useLiveQuery } from '../data/liveQueries';

/** The server has the file once `upload_status` is "succeeded". It is null where this user may not see the file. */
export type PictureFile = { user_id: string | null; avatar_file_id: string | null; upload_status?: string | null };

/** One query for the faces of everybody on this device, however many are drawn. */
const buildPictureFilesQuery = (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('user_profiles')
    .leftJoin('files', 'files.id', 'user_profiles.avatar_file_id')
    .select(['user_profiles.user_id', 'user_profiles.avatar_file_id', 'files.upload_status'])
    .where('user_profiles.avatar_file_id', 'is not', null);

const NONE: PictureFile[] = [];

/** The files of the profile pictures of everybody on this device. */
export const usePictureFiles = (): readonly PictureFile[] =>
  useLiveQuery(buildPictureFilesQuery, 'people:pictures').data ?? NONE;
