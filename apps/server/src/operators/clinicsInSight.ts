import type { PlatformPermissionChecker } from '@quorvelane/domain/platformPermissions';
import { clinicOpeningsOf } from '../onboarding/clinicOpenings.ts';
import type { Store } from '../store/store.ts';

export type ClinicsInSight = {
  /** Null: all that there are. */
  ids: readonly string[] | null;
  has(organizationId: string): boolean;
};

/** The clinics that an operator is responsible for. Whatever a call of `platform.` names or finds goes through this. */
export const clinicsInSight = (store: Store, operator: PlatformPermissionChecker): ClinicsInSight => {
  const seesAll = operator.can({ on: 'organizations', action: 'read_all' });
  const ids = seesAll ? null : clinicOpeningsOf(store).onboardedBy(operator.userId);
  return { ids, has: (organizationId) => ids === null || ids.includes(organizationId) };
};
