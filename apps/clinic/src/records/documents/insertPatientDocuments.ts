import { APP_COLLECTIONS, objectPathOf, PATIENT_DOCUMENT_COLLECTION } from '@quorvelane/domain/fileCollections';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { forgetFilesBeingAdded } from './adding/filesBeingAdded';

type Documents = ClinicDatabase['patient_documents'];

/** A new document, whose bytes the documents engine already holds. */
export type PreparedUpload = Pick<Documents, 'id'> & {
  fileId: string;
  name: string;
  mimeType: string;
  size: number;
  /** Different for each of several files that are added together: lists order them by it. */
  createdAt: string;
} & Partial<
    Pick<
      Documents,
      | 'thumbnail_generation_status'
      | 'thumbnail_base64'
      | 'thumbnail_mime_type'
      | 'thumbnail_width'
      | 'thumbnail_height'
      | 'taken_at'
    >
  >;

type Place = {
  organizationId: string;
  patientId: string;
  treatmentId: string | null;
  /** The installation that has the bytes: this one. */
  sessionId: string;
};

const collection = APP_COLLECTIONS[PATIENT_DOCUMENT_COLLECTION];

/** Inserts documents together with their rows in `files`, by which the engine uploads the bytes. */
export const insertPatientDocuments = (
  db: Kysely<ClinicDatabase>,
  { files, organizationId, patientId, treatmentId, sessionId }: Place & { files: readonly PreparedUpload[] },
): Promise<void> =>
  db.transaction().execute(async (transaction) => {
    const shared = ({ createdAt, size }: PreparedUpload) => ({
      size_bytes: size,
      upload_status: 'queued',
      upload_initiated_by_session_id: sessionId,
      created_at: createdAt,
      updated_at: createdAt,
    });
    await transaction
      .insertInto('files')
      .values(
        files.map((file) => ({
          ...shared(file),
          id: file.fileId,
          organization_id: organizationId,
          collection: collection.id,
          storage_provider: 'supabase',
          storage_bucket: collection.bucket,
          storage_path: objectPathOf(
            { id: file.fileId, organization_id: organizationId, owner_user_id: null },
            collection,
          ),
          mime_type: file.mimeType,
        })),
      )
      .execute();
    await transaction
      .insertInto('patient_documents')
      .values(
        files.map((file) => {
          const { id, fileId, name, mimeType, size, createdAt, ...picture } = file;
          return {
            thumbnail_generation_status: 'queued',
            ...picture,
            ...shared(file),
            id,
            name,
            mime_type: mimeType,
            file_id: fileId,
            patient_profile_id: patientId,
            treatment_id: treatmentId,
            upload_progress_percentage: 0,
          };
        }),
      )
      .execute();
    // In the same step: else a power cut could leave a document that is said to be missing.
    await forgetFilesBeingAdded(
      transaction,
      files.map(({ id }) => id),
    );
  });
