import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import type { DbHelpers } from '../../library/data/dbHelpers';
import { rememberBuilders } from '../../library/data/rememberBuilders';
import { treatmentServiceNameExpr } from '../services/treatmentTypeNames';
import { treatmentLists } from '../treatments/list/treatmentLists';

/** All but the thumbnails: they are a hundred times as long as the rest, and only cells in sight read theirs. */
const COLUMNS = [
  'patient_documents.id',
  'patient_documents.patient_profile_id',
  'patient_documents.treatment_id',
  'patient_documents.file_id',
  'patient_documents.name',
  'patient_documents.mime_type',
  'patient_documents.upload_status',
  'patient_documents.upload_error',
  'patient_documents.num_retries',
  'patient_documents.thumbnail_mime_type',
  'patient_documents.thumbnail_width',
  'patient_documents.thumbnail_height',
  'patient_documents.size_bytes',
  'patient_documents.taken_at',
  'patient_documents.thumbnail_generation_status',
  'patient_documents.upload_initiated_by_session_id',
  'patient_documents.upload_progress_percentage',
  'patient_documents.created_at',
  'patient_documents.updated_at',
] as const;

/** What somebody may have to see to comes first. */
const UPLOAD_PRECEDENCE = sql`case patient_documents.upload_status
  when 'queued' then 1 when 'processing' then 2 when 'failed' then 3 else 4 end`;

/** A patient's documents, or only those of one treatment. */
export const createBuildPatientDocumentsQuery = rememberBuilders(
  (patientId: string, treatmentId?: string) =>
    (db: Kysely<ClinicDatabase>, _dialect: 'sqlite3', dbHelpers: DbHelpers) => {
      const documents = db
        // A patient has many documents of few treatments: each treatment is read once.
        .with(
          (table) => table('treated').materialized(),
          (within) =>
            within
              .selectFrom('treatments')
              .innerJoin('patient_profiles', 'patient_profiles.id', 'treatments.patient_profile_id')
              .where('treatments.patient_profile_id', '=', patientId)
              .select((row) => [
                'treatments.id as treated_id',
                'treatments.assigned_organization_member_id as treatment_assigned_member_id',
                treatmentServiceNameExpr().as('treatment_name'),
                treatmentLists(row, dbHelpers).tooth_ids.as('tooth_ids'),
              ]),
        )
        .selectFrom('patient_documents')
        .leftJoin('treated', 'treated.treated_id', 'patient_documents.treatment_id')
        .where('patient_documents.patient_profile_id', '=', patientId)
        .select([...COLUMNS, 'treatment_assigned_member_id', 'treatment_name', 'tooth_ids'])
        .orderBy(UPLOAD_PRECEDENCE)
        .orderBy('patient_documents.updated_at', 'desc')
        .orderBy('patient_documents.created_at', 'desc');
      return treatmentId ? documents.where('patient_documents.treatment_id', '=', treatmentId) : documents;
    },
);
