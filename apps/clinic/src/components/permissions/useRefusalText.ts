import type { AbilityReason } from '@quorvelane/domain/permissions';
import { pickPrimaryReason } from '#/library/permissions/pickPrimaryReason';
import { useProtectedUiCopy } from './protectedUiCopy';

/** Why a form can't save, in a sentence: in the form's own words where a right is missing. */
export const useRefusalText = (reasons: readonly AbilityReason[], withoutRight: string): string => {
  const { nonIdealState } = useProtectedUiCopy();
  if ((pickPrimaryReason(reasons)?.type ?? 'permission') === 'permission') return withoutRight;
  const { title, subtitle } = nonIdealState(reasons, 'non_ideal_state');
  return `${title}. ${subtitle}`;
};
