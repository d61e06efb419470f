/*
 * Lists platform operators, finds people who could become one, and changes roles and single
 * permissions. Both kinds of change run in a transaction that first reads the target's present
 * grants through readTarget, then judges the caller, and writes and notes only if something really
 * differs. setOverride and clearOverride are one operation, changeOverride, with an effect or with
 * null. Giving more rights also requires that the target has a second factor and is not banned;
 * taking rights away does not, so that it stays possible at any time.
 */
import {
  allPlatformPermissions,
  PLATFORM_ROLE_DEFAULTS,
  PLATFORM_ROLES,
  type PlatformPermissionOverride,
  type PlatformRole,
} from '@quorvelane/domain/platformPermissions';
import { adminRolesFormSchema } from '@quorvelane/superadmin-db/adminForms';
import type { AdminCandidate, PlatformAdmin } from '@quorvelane/superadmin-db/answers';
import { z } from 'zod';
import { factorsOf } from '../../auth/secondFactors/factors.ts';
import { findOperators } from '../../operators/findOperators.ts';
import { findPeople } from '../../operators/findPeople.ts';
import { isBanned } from '../../operators/isBanned.ts';
import { platformGrantsOf, setPlatformOverride, setPlatformRoles } from '../../operators/platformGrants.ts';
import { platformHistoryOf } from '../../operators/platformHistory.ts';
import type { Services } from '../../services.ts';
import { ApiError } from '../ApiError.ts';
import { type Operator, operator, router } from '../base.ts';

const { reason } = adminRolesFormSchema.shape;
/**
 * Checked as a pair: a known resource with an action that exists only for another one is refused
 * as bad input.
 */
const permission = z
  .object({ on: z.string(), action: z.string() })
  .refine((pair) => allPlatformPermissions.some(({ on, action }) => on === pair.on && action === pair.action));
const target = z.object({ userId: z.uuid(), reason });
const search = z.object({ term: z.string().max(200).optional() });

const OWNER = 'superadmin_owner' satisfies PlatformRole;

const REFUSALS = {
  unknown: 'لا يوجد حساب بهذا المعرّف.',
  self: 'لا يمكن لأحد أن يغيّر أدواره أو صلاحياته بنفسه.',
  owner: 'لا يمكن تغيير أدوار مالك المنصّة أو صلاحياته.',
  newOwner: 'لا يمكن منح دور مالك المنصّة من هنا.',
  beyond: 'لا يمكن منح دور فيه صلاحيات ليست لديك.',
  override: 'لا يمكن تغيير هذه الصلاحية إلا لمن يملكها ويحقّ له منحها.',
  noRole: 'ليس لهذا الحساب دور في إدارة المنصّة. يجب منحه دورًا قبل تغيير صلاحياته.',
  banned: 'هذا الحساب محظور. يجب رفع الحظر عنه أولًا.',
  noFactor:
    'التحقق بخطوتين غير مفعّل في هذا الحساب. يجب أن يفعّله صاحب الحساب أولًا من «الأمان» في إعداداته، ثم يمكن منحه الصلاحيات.',
} as const;

/**
 * An unknown account is NOT_FOUND; the other reasons are FORBIDDEN. Since it throws, the checks
 * that call it need no return of their own.
 */
const refuse = (reason: keyof typeof REFUSALS): never => {
  throw new ApiError(reason === 'unknown' ? 'NOT_FOUND' : 'FORBIDDEN', {}, REFUSALS[reason]);
};

/**
 * The target's present roles and overrides. Nobody changes themselves or an owner: two owners could otherwise lock each
 * other out.
 */
const readTarget = ({ accounts, store }: Services, caller: Operator, userId: string) => {
  // The order decides which sentence is shown: an owner who picks themselves is told about
  // changing oneself, not about changing an owner.
  if (!accounts.findAccount({ id: userId })) refuse('unknown');
  if (userId === caller.userId) refuse('self');
  const grants = platformGrantsOf(store);
  const roles = grants.rolesOf(userId);
  if (roles.includes(OWNER)) refuse('owner');
  return { roles, overrides: grants.overridesOf(userId) };
};

/** The password alone must not open the console: whoever knows it could set up a second factor of their own. */
const requireGuarded = ({ rows, store }: Services, userId: string) => {
  if (isBanned(rows, userId)) refuse('banned');
  if (!factorsOf(store).hasVerified(userId)) refuse('noFactor');
};

type OverrideChange = {
  userId: string;
  reason: string;
  permission: z.infer<typeof permission>;
  /** Null: the roles decide again. */
  effect: PlatformPermissionOverride['effect'] | null;
};

const changeOverride = (services: Services, caller: Operator, change: OverrideChange): void => {
  const { userId, permission, effect } = change;
  services.store.transaction(() => {
    const { roles, overrides } = readTarget(services, caller, userId);
    // Judged before the comparison below, so a caller without the right is refused even if nothing
    // would change.
    if (!caller.checker.canOverride(permission)) refuse('override');
    const before =
      overrides.find(({ on, action }) => on === permission.on && action === permission.action)?.effect ?? null;
    // Covers clearing what was never set, null against null, as well as setting the same effect
    // twice.
    if (effect === before) return;
    // Clearing passes without a role; only a new effect needs one.
    if (effect && roles.length === 0) refuse('noRole');
    // Both cases can widen what the person may do: an allow adds a right, and lifting a deny may
    // give one back. A new deny, or the clearing of an allow, skips this and so also works on a
    // banned account.
    if (effect === 'allow' || before === 'deny') requireGuarded(services, userId);
    setPlatformOverride(services, userId, { ...permission, effect });
    platformHistoryOf(services.store).note({
      actor_id: caller.userId,
      action: effect ? 'admins.setOverride' : 'admins.clearOverride',
      target: userId,
      reason: change.reason,
      details: { ...permission, before, after: effect },
    });
  });
};

/** Those who run the service, and what each may do there. */
export const adminsRouter = router({
  list: operator('admins.list')
    .input(search)
    .query(({ ctx: { services }, input }): { data: PlatformAdmin[] } => ({
      data: findOperators(services.store, input.term),
    })),

  /** Searches by name for every caller, also for those who may not do that elsewhere. */
  searchCandidates: operator('admins.searchCandidates')
    .input(search)
    .query(({ ctx: { services }, input }): { data: AdminCandidate[] } => {
      // Operators are left out, since they are already found through list.
      const operators = new Set(platformGrantsOf(services.store).operators());
      const people = findPeople(services.store, input.term ?? '', { byName: true });
      return {
        data: people
          .filter(({ userId }) => !operators.has(userId))
          .map(({ userId, firstName, lastName, email }) => ({ userId, firstName, lastName, email })),
      };
    }),

  /** Replaces all roles. Without any, the person is no operator any more, and loses their overrides, too. */
  setRoles: operator('admins.setRoles')
    .input(target.extend({ roles: z.array(z.enum(PLATFORM_ROLES)).max(PLATFORM_ROLES.length) }))
    .mutation(({ ctx: { services, operator: caller }, input: { userId, reason, roles: wanted } }) => {
      services.store.transaction(() => {
        const { roles, overrides } = readTarget(services, caller, userId);
        // Only new roles are judged below. With support held and support plus reseller wanted,
        // added is reseller alone, and the caller need not hold what support allows.
        const added = wanted.filter((role) => !roles.includes(role));
        if (added.includes(OWNER)) refuse('newOwner');
        const granted = added.flatMap((role) => PLATFORM_ROLE_DEFAULTS[role]);
        // Nobody hands out more than they have: each default permission of each added role must be
        // one the caller holds. If nothing is added the list is empty and this passes, so roles
        // can be taken away without it.
        if (!granted.every((pair) => caller.checker.can(pair))) refuse('beyond');
        if (added.length > 0) requireGuarded(services, userId);
        const removed = roles.filter((role) => !wanted.includes(role));
        // Overrides stay as long as one role is left. The list is only for the comparison and the
        // note; setPlatformRoles is given the wanted roles and nothing about overrides.
        const dropped = wanted.length === 0 ? overrides : [];
        // The same roles in another order count as no change and leave no note. Leftover overrides
        // of somebody without roles do count.
        if (added.length + removed.length + dropped.length === 0) return;
        setPlatformRoles(services, userId, wanted);
        platformHistoryOf(services.store).note({
          actor_id: caller.userId,
          action: 'admins.setRoles',
          target: userId,
          reason,
          details: { before: roles, after: wanted, ...(dropped.length > 0 && { droppedOverrides: dropped }) },
        });
      });
    }),

  setOverride: operator('admins.setOverride')
    .input(target.extend({ permission, effect: z.enum(['allow', 'deny']) }))
    .mutation(({ ctx, input }) => changeOverride(ctx.services, ctx.operator, input)),

  clearOverride: operator('admins.clearOverride')
    .input(target.extend({ permission }))
    .mutation(({ ctx, input }) => changeOverride(ctx.services, ctx.operator, { ...input, effect: null })),
});
