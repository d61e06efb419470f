import type { AbilityReason } from '@quorvelane/domain/permissions';

/** What a refused control does: "deny" and "explain" answer a press, "step-up" asks for a second factor first. */
export type DenialEffect = 'hide' | 'deny' | 'disable-with-tooltip' | 'step-up' | 'explain';
type EffectByPointer = { touch: DenialEffect; nonTouch: DenialEffect };
type ChosenEffect = DenialEffect | EffectByPointer | undefined;
/** The caller's choice of the effect; by default, the reasons decide. */
export type DenialEffectSpec = ChosenEffect | ((reasons: readonly AbilityReason[]) => ChosenEffect);

const has = (type: AbilityReason['type']) => (reasons: readonly AbilityReason[]) =>
  reasons.some((reason) => reason.type === type);

export const isHiddenByRecordState = has('record_state');
export const isLockedByOrgState = has('org_state');
const owesAssurance = has('assurance');

/** Touch screens have no hovering, and so no tooltips on disabled buttons. */
const REFUSE: EffectByPointer = { touch: 'deny', nonTouch: 'disable-with-tooltip' };

export const defaultEffectResolver = (reasons: readonly AbilityReason[]): EffectByPointer => {
  if (isHiddenByRecordState(reasons)) return { touch: 'hide', nonTouch: 'hide' };
  if (!isLockedByOrgState(reasons) && owesAssurance(reasons)) return { touch: 'step-up', nonTouch: 'step-up' };
  return REFUSE;
};

export const resolveEffect = (
  spec: DenialEffectSpec,
  reasons: readonly AbilityReason[],
  isTouch: boolean,
): DenialEffect => {
  if (isHiddenByRecordState(reasons)) return 'hide';
  const pick = (chosen: DenialEffect | EffectByPointer) =>
    typeof chosen === 'string' ? chosen : isTouch ? chosen.touch : chosen.nonTouch;
  const chosen = typeof spec === 'function' ? spec(reasons) : spec;
  const effect = pick(chosen ?? defaultEffectResolver(reasons));
  // In a locked clinic, neither another member's grant nor a second factor would help.
  return isLockedByOrgState(reasons) && (effect === 'explain' || effect === 'step-up') ? pick(REFUSE) : effect;
};
