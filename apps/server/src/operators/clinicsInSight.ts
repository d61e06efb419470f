import type { PlatformPermissionChecker } from '@quorvelane/domain/platformPermissions';
import { clinicOpeningsOf } from '../onboarding/clinicOpenings.ts';
import type { Store } from '../store/store.ts';
import { clinicAssignmentsOf } from './clinicAssignments.ts';

export type ClinicsInSight = {
  /** Null: all that there are. */
  ids: readonly string[] | null;
  has(organizationId: string): boolean;
};

/**
 * The clinics that an operator is responsible for: those that they opened, and those that were assigned to them.
 * Whatever a call of `platform.` names or finds goes through this.
 */
export const clinicsInSight = (store: Store, operator: PlatformPermissionChecker): ClinicsInSight => {
  if (operator.can({ on: 'organizations', action: 'read_all' })) return { ids: null, has: () => true };
  const { userId } = operator;
  const ids = new Set([
    ...clinicOpeningsOf(store).onboardedBy(userId),
    ...clinicAssignmentsOf(store).clinicsOf(userId),
  ]);
  return { ids: [...ids], has: (organizationId) => ids.has(organizationId) };
};
