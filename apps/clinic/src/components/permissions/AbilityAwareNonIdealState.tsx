import type { Ability } from '@quorvelane/domain/permissions';
import type { ReactNode } from 'react';
import { useCan } from '#/library/permissions/useCan';
import { RefusalState } from './RefusalState';

/** A part of a screen that not everybody may see. */
export function AbilityAwareNonIdealState({ ability, children }: { ability: Ability; children: ReactNode }) {
  const { ok, reasons } = useCan(ability);
  return ok ? children : <RefusalState reasons={reasons} surface="non_ideal_state" />;
}
