import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type AliasedRawBuilder, type Kysely, sql } from 'kysely';
import type { DbHelpers } from '#/library/data/dbHelpers';
import { rememberBuilders } from '#/library/data/rememberBuilders';
import { treatmentServiceNameExpr } from '../services/treatmentTypeNames';
import { treatmentLists } from '../treatments/list/treatmentLists';

type Document = ClinicDatabase['patient_documents'];

/** All but the thumbnails: they are a hundred times as long as the rest, and only cells in sight read theirs. */
const COLUMNS = [
  'patient_profile_id',
  'treatment_id',
  'file_id',
  'name',
  'mime_type',
  'upload_status',
  'upload_error',
  'num_retries',
  'thumbnail_mime_type',
  'thumbnail_width',
  'thumbnail_height',
  'size_bytes',
  'taken_at',
  'thumbnail_generation_status',
  'upload_initiated_by_session_id',
  'upload_progress_percentage',
  'created_at',
  'updated_at',
] as const satisfies readonly (keyof Document)[];

type ColumnName = (typeof COLUMNS)[number];
type Column = { [Name in ColumnName]: AliasedRawBuilder<Document[Name], Name> }[ColumnName];
const columns = COLUMNS.map((name) => sql`papers.data ->> ${sql.lit(`$.${name}`)}`.as(name)) as Column[];

/** What somebody may have to see to comes first. */
const UPLOAD_PRECEDENCE = sql`case papers.data ->> '$.upload_status'
  when 'queued' then 1 when 'processing' then 2 when 'failed' then 3 else 4 end`;

/** A patient's documents, or only those of one treatment. */
export const createBuildPatientDocumentsQuery = rememberBuilders(
  (patientId: string, treatmentId?: string) =>
    (db: Kysely<ClinicDatabase>, _dialect: 'sqlite3', dbHelpers: DbHelpers) =>
      db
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
        // The engine stores a row as one JSON text, and parses it anew for each column: the thumbnail is taken out first.
        .with(
          (table) => table('papers').materialized(),
          (within) =>
            within
              .selectFrom(sql<{ id: string; data: string }>`ps_data__patient_documents`.as('stored'))
              .where('stored.id', 'in', (row) =>
                row
                  .selectFrom('patient_documents')
                  .select('patient_documents.id')
                  .where('patient_documents.patient_profile_id', '=', patientId)
                  .$if(treatmentId !== undefined, (own) =>
                    own.where('patient_documents.treatment_id', '=', treatmentId ?? ''),
                  ),
              )
              .select(['stored.id', sql<string>`json_remove(stored.data, '$.thumbnail_base64')`.as('data')]),
        )
        .selectFrom('papers')
        .leftJoin('treated', (join) => join.on('treated.treated_id', '=', sql`papers.data ->> '$.treatment_id'`))
        .select(['papers.id', ...columns, 'treatment_assigned_member_id', 'treatment_name', 'tooth_ids'])
        .orderBy(UPLOAD_PRECEDENCE)
        .orderBy('updated_at', 'desc')
        .orderBy('created_at', 'desc'),
);
