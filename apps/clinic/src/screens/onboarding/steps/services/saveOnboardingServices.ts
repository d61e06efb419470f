/*
 * Writes the services chosen in onboarding to the clinic's own list, in one transaction, so that a
 * failure leaves nothing half saved. The clinic's categories and services are read first. Each row
 * is then matched by its trimmed name with what was read, and is edited or added. Last, owned
 * services that no row kept are archived. The caller has to hand the returned ids to the next
 * save, because only owned services may be archived or lose their price to an empty one.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely, Transaction } from 'kysely';
import { isBlank } from '#/components/forms/validators';
import { toDbBool } from '#/library/data/dbHelpers';
import { addOrEditService } from '#/records/services/form/submitAddOrEditService';
import { treatmentTypeCustomizationRows } from '#/records/services/treatmentTypeNames';
import type { PricingUnit } from '#/records/services/unitPricing';
import { upsertServiceCustomization } from '#/records/services/upsertServiceCustomization';
import { createId } from '#/utils/createId';
import type { AmountValue } from '#/utils/evaluateExpression';

export type ChosenService = {
  name: string;
  categoryName: string | null;
  amount: AmountValue;
  currency: string;
  unit: PricingUnit;
};

type Options = {
  organizationId: string;
  rows: readonly ChosenService[];
  /** What earlier saves created or brought back: only this is archived again. */
  ownedTreatmentTypeIds?: readonly string[];
};

/** The clinic's own services, those in use first. */
const readOwnServices = (transaction: Transaction<ClinicDatabase>, organizationId: string) =>
  transaction
    .selectFrom('treatment_types')
    .leftJoin(treatmentTypeCustomizationRows(transaction, organizationId), (join) =>
      join.onRef('treatment_type_organization_customizations.treatment_type_id', '=', 'treatment_types.id'),
    )
    .where('treatment_types.organization_id', '=', organizationId)
    .select([
      'treatment_types.id',
      'treatment_types.name as typeName',
      'treatment_type_organization_customizations.name',
      'treatment_type_organization_customizations.amount',
      'treatment_type_organization_customizations.currency',
      'treatment_type_organization_customizations.unit',
      'treatment_type_organization_customizations.archived',
    ])
    .orderBy('treatment_type_organization_customizations.archived')
    .execute();

const readCategories = (transaction: Transaction<ClinicDatabase>, organizationId: string) =>
  transaction
    .selectFrom('treatment_type_categories')
    .where('organization_id', '=', organizationId)
    .select(['id', 'name'])
    .execute();

/**
 * Adds the chosen services to the clinic. They are matched by name, so that saving again adds none twice. Services that
 * an earlier save added, and that are no longer chosen, are archived.
 */
export const saveOnboardingServices = (
  db: Kysely<ClinicDatabase>,
  { organizationId, rows, ownedTreatmentTypeIds = [] }: Options,
): Promise<{ ownedTreatmentTypeIds: string[] }> =>
  db.transaction().execute(async (transaction) => {
    // Looked up by the exact name. Categories created below are added to this map, so it stays
    // complete through the loop.
    const categories = new Map((await readCategories(transaction, organizationId)).map(({ id, name }) => [name, id]));
    const services = await readOwnServices(transaction, organizationId);
    const owned = new Set(ownedTreatmentTypeIds);
    // Trimmed name to service id, for the rows saved so far.
    const chosen = new Map<string, string>();
    const setArchived = (serviceId: string, isArchived: boolean) =>
      upsertServiceCustomization(transaction, { organizationId, serviceId }, { archived: toDbBool(isArchived) });

    for (const { name: typed, categoryName, ...price } of rows) {
      const name = typed.trim();
      // The first row of a name wins: after "Bridge", a row "Bridge " with another price is
      // ignored.
      if (!name || chosen.has(name)) continue;
      // The clinic's own name counts before the type's name, which is used only if the former is
      // null or empty. If two services share a name, the query's order decides.
      const known = services.find((service) => (service.name || service.typeName)?.trim() === name);
      // The id is made here, so that a second row of the same new category finds it in the map and
      // doesn't create the category again.
      const newCategory = categoryName && !categories.has(categoryName) ? { id: createId(), name: categoryName } : null;
      if (newCategory) categories.set(newCategory.name, newCategory.id);
      // An empty price doesn't replace one that the clinic had before.
      const isPriceKept = known && !owned.has(known.id) && isBlank(price.amount);
      // Amount, currency and unit are taken together, so that a kept amount can't end up with
      // another currency. A service that was in use at 50 USD stays at 50 USD if the row's price
      // is empty, but an owned one loses its price.
      const { amount, currency, unit } = isPriceKept ? known : price;
      const { treatmentTypeId } = await addOrEditService(transaction, {
        values: { name, amount, currency, unit, category_id: categories.get(categoryName) },
        initialValues: { treatment_type_id: known?.id },
        newCategory,
        organizationId,
      });
      if (known?.archived) await setArchived(treatmentTypeId, false);
      // A service that was already in use isn't claimed, so dropping it from the choice later
      // leaves it alone.
      if (!known || known.archived) owned.add(treatmentTypeId);
      chosen.set(name, treatmentTypeId);
    }

    const kept = new Set(chosen.values());
    for (const { id, archived } of services) {
      if (owned.has(id) && !kept.has(id) && !archived) await setArchived(id, true);
    }
    // Archived ids stay in the list, so such a service still counts as owned if it is chosen
    // again.
    return { ownedTreatmentTypeIds: [...owned] };
  });
