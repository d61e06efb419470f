/*
 * Builds the picker's query on the join of `clinicServices` and narrows it by options. A service
 * without own values has null for `archived`, which counts as not archived. A category filter does
 * drop such services, because null is in no list; an empty filter is skipped, as it would
 * otherwise match nothing. The clinic's own update time sorts first, and the times of the
 * translation and of the service only break ties, such as between services without own values.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import { treatmentTypeNameExpr } from '../treatmentTypeNames';
import { clinicServices } from './clinicServices';

type Options = {
  /** Leaves out archived services. */
  hideArchived: boolean;
  /** An empty list includes all categories. */
  categoryIds?: readonly string[];
  /**
   * True if left out, which `readServiceItem` relies on to find shared services that have no own
   * values.
   */
  showPublic?: boolean;
};

/** A clinic's services with its own names and prices, the most recently updated first. */
export const createBuildTreatmentTypeComboboxQuery =
  (organizationId: string, { hideArchived, categoryIds = [], showPublic = true }: Options) =>
  (db: Kysely<ClinicDatabase>) =>
    clinicServices(db, organizationId, showPublic)
      .select([
        'treatment_types.id as id',
        'treatment_types.id as key',
        'treatment_type_organization_customizations.id as customization_id',
        'treatment_type_organization_customizations.amount as amount',
        'treatment_type_organization_customizations.currency as currency',
        'treatment_type_organization_customizations.unit as unit',
        'treatment_type_organization_customizations.category_id as category_id',
        'treatment_type_organization_customizations.archived as archived',
        treatmentTypeNameExpr().as('treatment_type_name'),
      ])
      .$if(hideArchived, (query) =>
        query.where(sql<boolean>`coalesce(treatment_type_organization_customizations.archived, 0) = 0`),
      )
      .$if(categoryIds.length > 0, (query) =>
        query.where('treatment_type_organization_customizations.category_id', 'in', categoryIds),
      )
      .orderBy('treatment_type_organization_customizations.updated_at', 'desc')
      .orderBy('treatment_types_translations.updated_at', 'desc')
      .orderBy('treatment_types.updated_at', 'desc');
