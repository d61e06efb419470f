import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type AliasedRawBuilder, type Kysely, sql } from 'kysely';
import { rememberBuilders } from '#/library/data/rememberBuilders';
import { treatmentServiceNameExpr } from '../services/treatmentTypeNames';
import { treatmentToothIdsExpr } from '../treatments/treatmentToothIdsExpr';

type Document = ClinicDatabase['patient_documents'];

/** All but `thumbnail_base64`: it is a hundred times as long as the rest, and only cells in the viewport read it. */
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
const columns = COLUMNS.map((name) => sql`data ->> ${sql.lit(`$.${name}`)}`.as(name)) as Column[];

/** Documents that aren't uploaded yet come first: somebody may have to do something about them. */
const UPLOAD_PRECEDENCE = sql`case papers.upload_status
  when 'queued' then 1 when 'processing' then 2 when 'failed' then 3 else 4 end`;

/** A patient's documents, or only those of one treatment. */
export const createBuildPatientDocumentsQuery = rememberBuilders(
  (patientId: string, treatmentId?: string) => (db: Kysely<ClinicDatabase>) =>
    db
      // PowerSync stores a row as JSON, which SQLite parses for each column: the long thumbnail is removed first.
      .with(
        (table) => table('stored').materialized(),
        (within) =>
          within
            .selectFrom(sql<{ id: string; data: string }>`ps_data__patient_documents`.as('whole'))
            .where('whole.id', 'in', (row) =>
              row
                .selectFrom('patient_documents')
                .select('patient_documents.id')
                .where('patient_documents.patient_profile_id', '=', patientId)
                .$if(treatmentId !== undefined, (own) =>
                  own.where('patient_documents.treatment_id', '=', treatmentId ?? ''),
                ),
            )
            .select(['whole.id', sql<string>`json_remove(whole.data, '$.thumbnail_base64')`.as('data')]),
      )
      // Materialized: otherwise each comparison while sorting would parse the JSON again.
      .with(
        (table) => table('papers').materialized(),
        (within) => within.selectFrom('stored').select(['stored.id', ...columns]),
      )
      .selectFrom('papers')
      .leftJoin('treatments', (join) =>
        join.onRef('treatments.id', '=', 'papers.treatment_id').on('treatments.patient_profile_id', '=', patientId),
      )
      .leftJoin('patient_profiles', 'patient_profiles.id', 'treatments.patient_profile_id')
      .selectAll('papers')
      .select([
        'treatments.assigned_organization_member_id as treatment_assigned_member_id',
        treatmentServiceNameExpr().as('treatment_name'),
        treatmentToothIdsExpr().as('tooth_ids'),
      ])
      .orderBy(UPLOAD_PRECEDENCE)
      .orderBy('papers.updated_at', 'desc')
      .orderBy('papers.created_at', 'desc'),
);
