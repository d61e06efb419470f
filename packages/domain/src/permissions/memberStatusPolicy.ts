import { actorHoldsResultingSet, type RoleChangeContext } from './roleChangePolicy.ts';

/** The text that says why the actor can't disable or enable a member; null if they can. */
export const explainStatusRefusal = (context: RoleChangeContext, disabled: boolean): string | null => {
  const { target, actor } = context;
  if (target.userId === actor.userId) return 'لا يمكنك تعطيل عضويتك في العيادة.';
  if (target.roles.includes('owner') && !actor.checker.roles.includes('owner')) {
    return 'تعطيل المالك وتفعيله متاحان لمالك آخر فقط.';
  }
  // Enabled members get their former permissions back, and nobody may grant permissions that they don't have.
  if (!disabled && !actorHoldsResultingSet(target.roles, context)) {
    return 'لا يمكن تفعيل هذا العضو لأن له صلاحيات لا تملكها أنت.';
  }
  return null;
};
