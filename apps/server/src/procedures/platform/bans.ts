/*
 * Lets operators ban and unban users and clinics, and ask which of up to 1000 clinics are closed.
 * A mutation parses its input by joining the target's id to the shared form schema, checks the
 * target, and only then hands the decision to banUser, unbanUser, banClinic or unbanClinic. The
 * caller's own id goes along as actorId, so the decision is tied to whoever made it.
 */
import { banFormSchema, unbanFormSchema } from '@quorvelane/superadmin-db/bans';
import { z } from 'zod';
import { banClinic, banUser, unbanClinic, unbanUser } from '../../operators/bans.ts';
import { demandBannable } from '../../operators/demandBannable.ts';
import type { Services } from '../../services.ts';
import { ApiError } from '../ApiError.ts';
import { operator, router } from '../base.ts';

const user = z.object({ userId: z.uuid() });
const clinic = z.object({ organizationId: z.uuid() });

/**
 * Both clinic mutations call this first, so an id without an organizations row ends in NOT_FOUND
 * before banClinic or unbanClinic is reached.
 */
const refuseGoneClinic = ({ rows }: Services, id: string) => {
  if (!rows.read('organizations', id)) throw new ApiError('NOT_FOUND', {}, 'لم تعد هذه العيادة موجودة.');
};

export const userBansRouter = router({
  ban: operator('users.ban')
    .input(user.extend(banFormSchema.shape))
    .mutation(({ ctx: { services, operator: caller }, input: { userId, ...ban } }): void => {
      demandBannable(services, caller, userId);
      // actorId comes after the spread, so it is the caller's id whatever the form holds.
      banUser(services, userId, { ...ban, actorId: caller.userId });
    }),
  unban: operator('users.unban')
    .input(user.extend(unbanFormSchema.shape))
    .mutation(({ ctx: { services, operator: caller }, input: { userId, note } }): void => {
      demandBannable(services, caller, userId);
      unbanUser(services, userId, { note, actorId: caller.userId });
    }),
});

/**
 * activeBans leaves out ids that are not in caller.clinics or have no row instead of refusing
 * them, so its answer does not tell an open clinic from one the caller may not see.
 */
export const organizationBansRouter = router({
  /** Those of the given clinics that are closed, whatever the cause. */
  activeBans: operator('organizations.activeBans')
    .input(z.object({ organizationIds: z.array(z.uuid()).max(1000) }))
    .query(({ ctx: { services, operator: caller }, input }): { data: { organizationId: string }[] } => ({
      data: input.organizationIds
        .filter((id) => caller.clinics.has(id) && services.rows.read('organizations', id)?.banned_at)
        .map((organizationId) => ({ organizationId })),
    })),
  ban: operator('organizations.ban')
    .input(clinic.extend(banFormSchema.shape))
    .mutation(({ ctx: { services, operator: caller }, input: { organizationId, ...ban } }): void => {
      refuseGoneClinic(services, organizationId);
      banClinic(services, organizationId, { ...ban, actorId: caller.userId });
    }),
  unban: operator('organizations.unban')
    .input(clinic.extend(unbanFormSchema.shape))
    .mutation(({ ctx: { services, operator: caller }, input: { organizationId, note } }): void => {
      refuseGoneClinic(services, organizationId);
      unbanClinic(services, organizationId, { note, actorId: caller.userId });
    }),
});
