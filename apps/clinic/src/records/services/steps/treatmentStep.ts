import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import type { RowOf } from '#/library/data/LiveQuery';

/** The steps of a service in this clinic; each is an appointment. */
export const createBuildServiceStepsQuery = (customizationId: string) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('treatment_type_steps')
    .select(['id', 'name', 'description', 'default_duration_minutes', 'sort_order'])
    .where('treatment_type_organization_customizations_id', '=', customizationId)
    // Two devices may have stored the same `sort_order`.
    .orderBy('sort_order')
    .orderBy('created_at')
    .orderBy('id');

/** A step in the form. An unnamed one has an empty name. */
export type TreatmentStep = Omit<RowOf<typeof createBuildServiceStepsQuery>, 'name' | 'sort_order'> & {
  name: string;
  sort_order: number;
};

export type StepsFormValues = { steps: TreatmentStep[] };

export const readServiceSteps = async (
  db: Kysely<ClinicDatabase>,
  customizationId: string | null | undefined,
): Promise<TreatmentStep[]> => {
  if (!customizationId) return [];
  const rows = await createBuildServiceStepsQuery(customizationId)(db).execute();
  return rows.map((row) => ({ ...row, name: row.name ?? '', sort_order: row.sort_order ?? 0 }));
};
