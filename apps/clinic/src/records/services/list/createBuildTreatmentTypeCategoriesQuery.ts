import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import { nameOrder } from '#/library/data/nameOrder';
import { treatmentTypeCustomizationRows } from '../treatmentTypeNames';

/** The categories that have at least one service. */
export const createBuildTreatmentTypeCategoriesQuery =
  (organizationId: string, { hideArchived }: { hideArchived: boolean }) =>
  (db: Kysely<ClinicDatabase>) =>
    db
      .selectFrom('treatment_type_categories')
      .select(['id', 'name'])
      .where('organization_id', '=', organizationId)
      .where('id', 'in', (inner) =>
        inner
          .selectFrom(treatmentTypeCustomizationRows(db, organizationId))
          .select('category_id')
          .$if(hideArchived, (query) => query.where(sql<boolean>`coalesce(archived, 0) = 0`)),
      )
      .orderBy(nameOrder('name'));
