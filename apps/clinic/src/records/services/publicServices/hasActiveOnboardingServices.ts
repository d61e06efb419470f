/*
 * Loads the clinic's own services with their customizations and looks for one that is not archived
 * and matches the snapshot by id or by name.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { fromDbBool } from '#/library/data/dbHelpers';
import type { OnboardingServicesSnapshot } from './onboardingServicesMemory';

/**
 * Whether the clinic still offers one of its own services that are in the snapshot; without a snapshot, any of its own.
 */
export const hasActiveOnboardingServices =
  (db: Kysely<ClinicDatabase>) =>
  async (clinicId: string, snapshot?: OnboardingServicesSnapshot): Promise<boolean> => {
    const { treatmentTypeIds = [], names = [] } = snapshot ?? {};
    // An empty snapshot means that nothing was chosen, so no service can match. It differs from a
    // missing one, which accepts any active service.
    if (snapshot && treatmentTypeIds.length === 0 && names.length === 0) return false;
    const services = await db
      .selectFrom('treatment_types as type')
      .leftJoin('treatment_type_organization_customizations as own', (join) =>
        join.onRef('own.treatment_type_id', '=', 'type.id').on('own.organization_id', '=', clinicId),
      )
      .select(['type.id', 'type.name', 'own.name as own_name', 'own.archived'])
      .where('type.organization_id', '=', clinicId)
      .execute();
    // The clinic's own name hides the general one: a service `A` renamed to `B` matches the name
    // `B` or its id, but no longer `A`.
    return services.some(
      ({ id, name, own_name, archived }) =>
        !fromDbBool(archived) &&
        (!snapshot || treatmentTypeIds.includes(id) || names.includes((own_name || name || '').trim())),
    );
  };
