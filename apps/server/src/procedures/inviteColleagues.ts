import { z } from 'zod';
import { ApiError } from './ApiError.ts';
import { member, router } from './base.ts';
import { permissionFormValues } from './permissionFormValues.ts';

const name = z.string().trim().max(100).nullable();
const title = z.enum(['mr', 'mrs', 'miss', 'dr']).nullable();
const gender = z.enum(['male', 'female']).nullable();
const metadata = z.object({ formValues: permissionFormValues }).nullable();
const inviteId = z.string();

const notYet = (): never => {
  throw new ApiError('NOT_IMPLEMENTED');
};

/** Invitations as those see them who send them. */
export const inviteColleaguesRouter = router({
  create: member('team_members.add')
    .input(
      z.object({
        role: z.enum(['owner', 'admin', 'doctor', 'assistant']),
        metadata,
        name,
        title,
        gender,
        contact: z.discriminatedUnion('kind', [
          z.object({ kind: z.literal('code') }),
          z.object({ kind: z.literal('known'), email: z.string().optional(), phone: z.string().optional() }),
        ]),
      }),
    )
    .mutation((): { id: string } => notYet()),

  updateDetails: member('team_members.add')
    .input(
      z.object({
        inviteId,
        name: name.optional(),
        title: title.optional(),
        gender: gender.optional(),
        email: z.string().optional(),
        phone: z.string().optional(),
        metadata: metadata.optional(),
      }),
    )
    .mutation(
      (): {
        contactsCleared?: ('email' | 'phone')[];
        contactsClearedBecause?: Partial<Record<'email' | 'phone', 'setter_lacks_rights' | 'unknown_setter'>>;
        codeRotated: boolean;
      } => notYet(),
    ),

  regenerateCode: member('team_members.add')
    .input(z.object({ inviteId }))
    .mutation((): { code: string; codeExpiresAt: string } => notYet()),

  readCode: member('team_members.add')
    .input(z.object({ inviteId }))
    .query((): { code: string | null; codeExpiresAt: string | null } => notYet()),

  delete: member('team_members.add')
    .input(z.object({ inviteId }))
    .mutation((): void => notYet()),

  pendingCountForMember: member('team_members.read')
    .input(z.object({ userId: z.string() }))
    .query((): { count: number } => notYet()),
});
