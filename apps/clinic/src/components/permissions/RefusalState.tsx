/*
 * Turns the reasons of a refusal into a title, subtitle and action for the given surface, and
 * draws them beneath a lock.
 */
import type { AbilityReason } from '@quorvelane/domain/permissions';
import Lock from 'lucide-react-native/icons/lock';
import { NonIdealState, stateIcon } from '../NonIdealState';
import { type RefusalSurface, useProtectedUiCopy } from './protectedUiCopy';

/**
 * Made once outside the component, so each render passes the same icon.
 */
const lock = stateIcon(Lock);

/** Shown instead of content that the member may not see. */
export function RefusalState({ reasons, surface }: { reasons: readonly AbilityReason[]; surface: RefusalSurface }) {
  const { title, subtitle, cta } = useProtectedUiCopy().nonIdealState(reasons, surface);
  return <NonIdealState icon={lock} title={title} subtitle={subtitle} action={cta} />;
}
