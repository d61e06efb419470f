import type { AbilityReason } from '@quorvelane/domain/permissions';

const BY_WEIGHT: readonly AbilityReason['type'][] = ['org_state', 'record_state', 'permission', 'connectivity'];

/** The reason that a refusal is explained with: there is no use in asking for a right that would not help. */
export const pickPrimaryReason = (reasons: readonly AbilityReason[]): AbilityReason | undefined => {
  for (const type of BY_WEIGHT) {
    const found = reasons.find((reason) => reason.type === type);
    if (found) return found;
  }
  return reasons[0];
};

export const isForLackOfRight = (reasons: readonly AbilityReason[]) =>
  pickPrimaryReason(reasons)?.type === 'permission';
