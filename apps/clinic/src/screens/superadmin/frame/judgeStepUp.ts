/*
 * Compares a session token's claims with the step-up rule of a permission, and tells a missing
 * second factor from one that is too old. The clock and the token are arguments, so the same
 * judgement serves a render, a press of a button and a test with a fixed time.
 */
import { amrFreshness, type Permission, readAssuranceClaims } from '@quorvelane/domain/permissions';
import { stepUpRuleFor } from '@quorvelane/domain/platformPermissions';

type AssuranceReason = { type: 'assurance'; code: 'mfa_required' | 'mfa_stale'; maxAgeMinutes: number };
type StepUpState = { isRequired: boolean; isSatisfied: boolean; reason: AssuranceReason | null };

/** Whether the session's second factor is as recent as the permission demands. */
export const judgeStepUp = (permission: Permission, token: string | undefined, now: Date): StepUpState => {
  const rule = stepUpRuleFor(permission);
  if (!rule) return { isRequired: false, isSatisfied: true, reason: null };
  const { maxAgeMinutes } = rule;
  const refuse = (code: AssuranceReason['code']): StepUpState => ({
    isRequired: true,
    isSatisfied: false,
    reason: { type: 'assurance', code, maxAgeMinutes },
  });
  const { aal, amr } = readAssuranceClaims(token ?? '');
  if (aal !== 'aal2') return refuse('mfa_required');
  // The rule counts in minutes, the check in seconds: 5 minutes become 300. Every answer other
  // than 'fresh' is reported as stale.
  const isFresh = amrFreshness({ amr, maxAgeSeconds: maxAgeMinutes * 60, now }) === 'fresh';
  return isFresh ? { isRequired: true, isSatisfied: true, reason: null } : refuse('mfa_stale');
};
