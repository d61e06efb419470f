import type { PermissionKey } from '@quorvelane/domain/permissions';
import type { StoredRow } from '@quorvelane/domain/tables';
import { z } from 'zod';
import { ApiError } from '../procedures/ApiError.ts';
import { makeReader } from '../rights/makeReader.ts';
import { rightsOf } from '../rights/rightsOf.ts';
import type { Services } from '../services.ts';
import type { FileOwner } from './fileKey.ts';

/** Becomes part of a path, here and on the devices. */
export const fileId = z.uuid();

type NamedFile = { fileId: string; organizationId?: string };

const requireRight = ({ rows }: Services, userId: string, organizationId: string, right: PermissionKey) => {
  if (!rightsOf(rows, userId, organizationId)?.may(right)) throw new ApiError('FORBIDDEN');
};

/** The file that the caller may send: the clinic's, or else the caller's own. The server may not know its row yet. */
export const ownFile = (
  services: Services,
  userId: string,
  { fileId: id, organizationId }: NamedFile,
): FileOwner & { id: string } => {
  if (organizationId) requireRight(services, userId, organizationId, 'patients.edit');
  const file = { id, organization_id: organizationId ?? null, owner_user_id: organizationId ? null : userId };
  const row = services.rows.read('files', id);
  const isOthers = organizationId
    ? row?.organization_id !== organizationId
    : row?.organization_id || row?.owner_user_id !== userId;
  if (row && isOthers) throw new ApiError('FORBIDDEN');
  return file;
};

/** A file that the caller may see: a clinic's with the right to its patients, a person's as that person's devices do. */
export const readableFile = (
  services: Services,
  userId: string,
  { fileId: id, organizationId }: NamedFile,
): StoredRow<'files'> => {
  if (organizationId) requireRight(services, userId, organizationId, 'patients.view');
  const row = services.rows.read('files', id);
  if (!row || (row.organization_id ?? undefined) !== organizationId) throw new ApiError('NOT_FOUND');
  // Who gets the row of a picture gets the picture: its owner, and who shares a clinic with them.
  if (!organizationId && !makeReader(services, userId)('files', id)('owner_user_id')) throw new ApiError('NOT_FOUND');
  return row;
};
