/*
 * Validates a change to one member's permission overrides and passes it, with the services and the
 * caller's own membership, to updateMemberOverrides, whose result is the answer.
 */
import { z } from 'zod';
import { updateMemberOverrides } from '../team/updateMemberOverrides.ts';
import { member, router } from './base.ts';

const formValues = z.record(z.string(), z.record(z.string(), z.boolean().optional()).optional());

export const permissionsRouter = router({
  updateMemberOverrides: member()
    .input(z.object({ targetUserId: z.string(), formValues }))
    .mutation(({ ctx, input }) => updateMemberOverrides(ctx.services, ctx.member, input)),
});
