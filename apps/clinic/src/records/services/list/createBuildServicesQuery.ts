/*
 * Widens the shared join of `clinicServices` with the category, and selects the clinic's own name,
 * the general name and the translated name side by side next to the computed `display_name`. All
 * joins are left joins, so a service that the clinic has never priced still gives a row, with null
 * for its price and category. The category id is read from the category table, so it is null too
 * when the stored id matches no category.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import type { RowOf } from '#/library/data/LiveQuery';
import { rememberBuilders } from '#/library/data/rememberBuilders';
import { treatmentTypeNameExpr } from '../treatmentTypeNames';
import { clinicServices } from './clinicServices';

/** All services of the clinic, archived ones included, in no order. */
export const createBuildServicesQuery = rememberBuilders(
  (organizationId: string, showPublic: boolean = true) =>
    (db: Kysely<ClinicDatabase>) =>
      clinicServices(db, organizationId, showPublic)
        .leftJoin(
          'treatment_type_categories',
          'treatment_type_categories.id',
          'treatment_type_organization_customizations.category_id',
        )
        .select([
          'treatment_type_organization_customizations.id as customization_id',
          'treatment_type_organization_customizations.name as name',
          'treatment_type_organization_customizations.description as description',
          'treatment_type_organization_customizations.amount as amount',
          'treatment_type_organization_customizations.currency as currency',
          'treatment_type_organization_customizations.unit as unit',
          'treatment_type_organization_customizations.archived as archived',
          'treatment_types.id as treatment_type_id',
          'treatment_types.name as treatment_type_name',
          'treatment_types_translations.name as translation_name',
          'treatment_type_categories.id as category_id',
          'treatment_type_categories.name as category_name',
          treatmentTypeNameExpr().as('display_name'),
        ]),
);

/**
 * Follows the select list above, so a changed alias or column reaches the users of this type
 * without an edit here.
 */
export type ServiceRow = RowOf<typeof createBuildServicesQuery>;
