/*
 * Narrows a list of clinics to those that may be copied, and adds to each its patients, its
 * members who aren't disabled, and its bytes in the sync log.
 */
import type { ClinicHit } from '@quorvelane/superadmin-db/answers';
import type { ClonableOrganization } from '@quorvelane/superadmin-db/clones';
import type { Services } from '../services.ts';
import { syncLogOf } from '../store/syncLog.ts';
import { isClonable } from './isClonable.ts';

/** Describes those of the clinics that can be copied, with the size that their copies would have. */
export const describeClonable = (
  { rows, store }: Pick<Services, 'rows' | 'store'>,
  clinics: readonly ClinicHit[],
  limit: number,
): ClonableOrganization[] => {
  const countPatients = store.sqlite
    .prepare<[string], number>('select count(*) from patient_profiles where organization_id = ?')
    .pluck();
  // Filtering comes before slicing, so clinics that can't be copied don't use up the limit, and
  // nothing is counted for clinics beyond it.
  return clinics
    .filter(({ id }) => isClonable(rows.read('organizations', id)))
    .slice(0, limit)
    .map((clinic) => ({
      ...clinic,
      patientCount: countPatients.get(clinic.id) ?? 0,
      memberCount: rows.find('user_organization_associations', { organization_id: clinic.id, disabled_at: null })
        .length,
      sizeEstimateBytes: syncLogOf(store).sizeOf(clinic.id).bytes,
    }));
};
