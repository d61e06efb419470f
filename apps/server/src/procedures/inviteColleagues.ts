/*
 * Takes the calls by which members invite others, checks their input with zod and hands it, with
 * the caller's services, to the functions that do the work. The five procedures that create,
 * change, read or remove an invitation need `team_members.add`, while the pending count asks only
 * for `team_members.read`. Permissions sent along pass through `formValues` first, so what is
 * stored later holds known ones alone.
 */
import { Constants } from '@quorvelane/domain/enums';
import { allPermissions, MEMBER_ROLES } from '@quorvelane/domain/permissions';
import { SPOKEN_GENDERS } from '@quorvelane/domain/spokenGender';
import type { PermissionFormValues } from '@quorvelane/domain/teamPolicies';
import { TEXT_LIMITS } from '@quorvelane/domain/textLimits';
import { z } from 'zod';
import { countInvitesFrom } from '../invites/closeLapsedInvites.ts';
import { createInvite } from '../invites/createInvite.ts';
import { deleteInvite } from '../invites/deleteInvite.ts';
import { readInviteCode, renewInviteCode } from '../invites/inviteCode.ts';
import { updateInvite } from '../invites/updateInvite.ts';
import { member, router } from './base.ts';

/** Drops whatever is no known permission. */
const formValues = z.record(z.string(), z.record(z.string(), z.boolean().optional()).optional()).transform((sent) => {
  const values: PermissionFormValues = {};
  // Goes through the known permissions and not through the sent keys: a sent `{ x: { y: true } }`
  // leaves nothing behind unless that pair is listed.
  for (const { on, action } of allPermissions) {
    const value = sent[on]?.[action];
    // False is kept, as it differs from a permission that was not sent. The spread keeps the
    // actions already gathered for the same `on`.
    if (value !== undefined) values[on] = { ...values[on], [action]: value };
  }
  return values;
});

/**
 * Trimmed before it is measured, so spaces at the ends do not count towards the limit. Null is a
 * value here; `updateDetails` also lets the field be left out.
 */
const name = z.string().trim().max(TEXT_LIMITS.personName).nullable();
const title = z.enum(Constants.public.Enums.user_title).nullable();
const gender = z.enum(SPOKEN_GENDERS).nullable();
const metadata = z.object({ formValues }).nullable();
const contact = z.string().trim().max(320).optional();
const oneInvite = z.object({ inviteId: z.string() });

/** Invitations as the members see them who send them. */
export const inviteColleaguesRouter = router({
  create: member('team_members.add')
    .input(
      z.object({
        role: z.enum(MEMBER_ROLES),
        metadata,
        name,
        title,
        gender,
        contact: z.discriminatedUnion('kind', [
          z.object({ kind: z.literal('code') }),
          z.object({ kind: z.literal('known'), email: contact, phone: contact }),
        ]),
      }),
    )
    .mutation(({ ctx, input }) => ({ id: createInvite(ctx.services, ctx.member, input) })),

  updateDetails: member('team_members.add')
    .input(
      oneInvite.extend({
        name: name.optional(),
        title: title.optional(),
        gender: gender.optional(),
        email: contact,
        phone: contact,
        metadata: metadata.optional(),
      }),
    )
    .mutation(({ ctx, input }) => updateInvite(ctx.services, ctx.member, input)),

  regenerateCode: member('team_members.add')
    .input(oneInvite)
    .mutation(({ ctx, input }) => renewInviteCode(ctx.services, ctx.member, input.inviteId)),

  readCode: member('team_members.add')
    .input(oneInvite)
    .query(({ ctx, input }) => readInviteCode(ctx.services, ctx.member, input.inviteId)),

  delete: member('team_members.add')
    .input(oneInvite)
    .mutation(({ ctx, input }) => deleteInvite(ctx.services, ctx.member, input.inviteId)),

  pendingCountForMember: member('team_members.read')
    .input(z.object({ userId: z.string() }))
    .query(({ ctx, input }) => ({ count: countInvitesFrom(ctx.services, input) })),
});
