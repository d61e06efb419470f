/*
 * Reads the metadata stored with an invitation, letting permissions through only in the form that
 * the domain's extractor accepts and keeping all other keys as parsed.
 */
import { extractInviteFormValues, parseInviteMetadata } from '@quorvelane/domain/permissions/inviteMetadata';
import type { PermissionFormValues } from '@quorvelane/domain/permissions/validateDiff';

export type InviteMetadata = {
  /** The permissions that differ from the role. */
  formValues?: PermissionFormValues;
  awaitingCode?: boolean;
  [key: string]: unknown;
};

export const savedInviteFormValues: (metadata: unknown) => PermissionFormValues | null = extractInviteFormValues;

/** Null for empty metadata. */
export const readInviteMetadata = (metadata: unknown): InviteMetadata | null => {
  // The raw `formValues` are taken out first. If the extractor finds nothing usable in them, the
  // key is then missing from the result instead of carrying unchecked data.
  const { formValues: _, ...others } = parseInviteMetadata(metadata);
  const formValues = savedInviteFormValues(metadata);
  const read: InviteMetadata = formValues ? { ...others, formValues } : others;
  return Object.keys(read).length > 0 ? read : null;
};
