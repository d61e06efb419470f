import { clinicsInSight } from '../operators/clinicsInSight.ts';
import { operatorRightsOf } from '../operators/platformGrants.ts';
import type { Store } from '../store/store.ts';

/** Whether an operator may still copy these clinics, or have copies of them: their rights may have changed since. */
export const mayHaveCopies = (store: Store, operatorId: string, organizationIds: readonly string[] = []): boolean => {
  const rights = operatorRightsOf(store, operatorId);
  if (!rights?.can({ on: 'demo_accounts', action: 'create' })) return false;
  const clinics = clinicsInSight(store, rights);
  return organizationIds.every((id) => clinics.has(id));
};
