import type { ClinicDatabase, StoredRow } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { changesSince } from '#/components/forms/changesSince';
import { storedText } from '#/utils/storedText';
import { upsertServiceCustomization } from '../upsertServiceCustomization';
import { readServiceSteps, type TreatmentStep } from './treatmentStep';

type Options = {
  /** The steps in their new order. */
  steps: readonly TreatmentStep[];
  /** The steps that the form was opened with. */
  opened: readonly TreatmentStep[];
  customizationId: string | null | undefined;
  treatmentTypeId: string;
  organizationId: string;
};

/**
 * Stores the steps of a service, and the row of the clinic's own values to which they belong, if it is missing. Changes
 * that colleagues have made meanwhile are kept, and so are steps that they added.
 */
export const submitSaveSteps = (
  db: Kysely<ClinicDatabase>,
  { steps, opened, customizationId, treatmentTypeId: serviceId, organizationId }: Options,
): Promise<{ customizationId: string }> =>
  db.transaction().execute(async (transaction) => {
    const now = new Date().toISOString();
    const owner =
      customizationId || (await upsertServiceCustomization(transaction, { organizationId, serviceId, now }, {}));
    const stored = new Set((await readServiceSteps(transaction, owner)).map(({ id }) => id));
    const kept = new Set(steps.map(({ id }) => id));
    const removed = opened.flatMap(({ id }) => (kept.has(id) ? [] : [id]));
    if (removed.length > 0) await transaction.deleteFrom('treatment_type_steps').where('id', 'in', removed).execute();

    for (const [sort_order, step] of steps.entries()) {
      const row = { ...step, name: step.name.trim(), description: storedText(step.description), sort_order };
      const before = opened.find(({ id }) => id === step.id);
      // An opened step that is no longer stored was deleted by a colleague: the update then finds no row.
      if (before || stored.has(step.id)) {
        const changes = changesSince<TreatmentStep>(before ?? {}, row);
        if (Object.keys(changes).length === 0) continue;
        await transaction
          .updateTable('treatment_type_steps')
          .set({ ...changes, updated_at: now })
          .where('id', '=', step.id)
          .execute();
      } else {
        const times = { created_at: now, updated_at: now };
        await transaction
          .insertInto('treatment_type_steps')
          .values({
            ...row,
            ...times,
            treatment_type_organization_customizations_id: owner,
          } as StoredRow<'treatment_type_steps'>)
          .execute();
      }
    }
    return { customizationId: owner };
  });
