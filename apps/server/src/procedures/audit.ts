import type { AuditLogRow, AuditTimelinePage } from '@quorvelane/domain/auditEntries';
import { z } from 'zod';
import { readEntry, readTimeline } from '../audit/readTimeline.ts';
import { userName } from '../audit/relatedNames.ts';
import { member, router } from './base.ts';

const MAX_PAGE = 100;

const reader = member('audit_logs.read');

/** The history of a clinic's data: who changed what. */
export const auditRouter = router({
  timeline: reader
    .input(z.object({ cursor: z.string().nullable(), limit: z.number().int().min(1).max(MAX_PAGE) }))
    .query(({ ctx, input }): AuditTimelinePage => readTimeline(ctx.services, ctx.member, input)),

  /** One entry; null when there is none for this reader. */
  get: reader
    .input(z.object({ auditLogId: z.string(), format: z.literal('native').optional() }))
    .query(({ ctx, input }): AuditLogRow | null => readEntry(ctx.services, ctx.member, input.auditLogId)),

  /** The member who made a change, as the clinic knows them today; null for one of another clinic. */
  userInfo: reader.input(z.object({ userOrgAssociationId: z.string() })).query(({ ctx, input }) => {
    const { rows } = ctx.services;
    const membership = rows.read('user_organization_associations', input.userOrgAssociationId);
    if (!membership || membership.organization_id !== input.organizationId) return null;
    const [profile] = membership.user_id ? rows.find('user_profiles', { user_id: membership.user_id }) : [];
    return { id: membership.id, name: userName(rows, membership.user_id), gender: profile?.gender ?? null };
  }),
});
