import type { AbilityReason } from '@quorvelane/domain/permissions';
import { pickPrimaryReason } from '#/library/permissions/pickPrimaryReason';
import { useProtectedUiCopy } from './protectedUiCopy';

/** The reason why a form can't be saved. If a right is missing, that is `withoutRight`. */
export const useRefusalText = (reasons: readonly AbilityReason[], withoutRight: string): string => {
  const { nonIdealState } = useProtectedUiCopy();
  if ((pickPrimaryReason(reasons)?.type ?? 'permission') === 'permission') return withoutRight;
  const { title, subtitle } = nonIdealState(reasons, 'non_ideal_state');
  return `${title}. ${subtitle}`;
};
