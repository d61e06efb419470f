import type { PermissionKey } from '@quorvelane/domain/permissions';
import { z } from 'zod';
import { makeReader } from '../rights/makeReader.ts';
import { rightsOf } from '../rights/rightsOf.ts';
import { ApiError } from './ApiError.ts';
import { signedIn } from './base.ts';

/**
 * For calls about one file: of the clinic `organizationId`, where the caller needs the permission, or of a person if
 * none is given.
 */
const file = (permission: PermissionKey) =>
  signedIn
    .input(z.object({ organizationId: z.string().optional() }))
    .use(({ ctx, input: { organizationId }, next }) => {
      if (!organizationId) return next();
      const { rows } = ctx.services;
      const rights = rightsOf(rows, ctx.session.userId, organizationId);
      // Devices give up a file that is refused, and try again what the server can't do now: a ban may be lifted.
      if (rights && rows.read('organizations', organizationId)?.banned_at) throw new ApiError('SERVICE_UNAVAILABLE');
      if (!rights?.may(permission)) throw new ApiError('FORBIDDEN');
      return next();
    })
    // The id becomes part of a file path, here and on devices: it must be a UUID.
    .input(z.object({ fileId: z.uuid() }));

/** `ctx.file` is one that the caller may upload: the clinic's or their own. Its row may arrive after it. */
export const sentFile = file('patients.edit').use(({ ctx, input: { fileId: id, organizationId = null }, next }) => {
  const owner_user_id = organizationId ? null : ctx.session.userId;
  const row = ctx.services.rows.read('files', id);
  const isOthers = row?.organization_id !== organizationId || (owner_user_id && row.owner_user_id !== owner_user_id);
  if (row && isOthers) throw new ApiError('FORBIDDEN');
  return next({ ctx: { ...ctx, file: { id, organization_id: organizationId, owner_user_id } } });
});

/** `ctx.file` is the row of a file that the caller may see. */
export const seenFile = file('patients.view').use(({ ctx, input: { fileId, organizationId = null }, next }) => {
  const { services, session } = ctx;
  const row = services.rows.read('files', fileId);
  // A person's picture is for whoever gets its row: its owner, and those who share a clinic with them.
  const isSeen = organizationId || makeReader(services, session.userId)('files', fileId)('owner_user_id');
  if (!row || row.organization_id !== organizationId || !isSeen) throw new ApiError('NOT_FOUND');
  return next({ ctx: { ...ctx, file: row } });
});
