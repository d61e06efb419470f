import { actorHoldsResultingSet, type RoleChangeContext } from './roleChangePolicy.ts';

/** Why the actor can't close the clinic to a member or open it again, in words, or null. */
export const explainStatusRefusal = (context: RoleChangeContext, disabled: boolean): string | null => {
  const { target, actor } = context;
  if (target.userId === actor.userId) return 'لا يمكنك تعطيل عضويتك في العيادة.';
  if (target.roles.includes('owner') && !actor.checker.roles.includes('owner')) {
    return 'تعطيل المالك وتفعيله متاحان لمالك آخر فقط.';
  }
  // Whoever comes back has the rights from before: nobody gives others more than they have.
  if (!disabled && !actorHoldsResultingSet(target.roles, context)) {
    return 'لا يمكن تفعيل هذا العضو لأن له صلاحيات لا تملكها أنت.';
  }
  return null;
};
