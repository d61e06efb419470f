import type { PermissionFormValues } from './validateDiff.ts';

/** Marks an invitation by code whose code has not been made yet. */
export const INVITE_AWAITING_CODE_KEY = 'awaitingCode';

/** Invitations are stored as JSON text, some of it put into JSON text once more. */
export const unwrapInviteJsonText = (value: unknown): unknown => {
  let unwrapped = value;
  for (let round = 0; round < 2 && typeof unwrapped === 'string'; round++) {
    try {
      unwrapped = JSON.parse(unwrapped);
    } catch {
      return undefined;
    }
  }
  return unwrapped;
};

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

export const parseInviteMetadata = (metadata: unknown): Record<string, unknown> => {
  const unwrapped = unwrapInviteJsonText(metadata);
  return isRecord(unwrapped) ? { ...unwrapped } : {};
};

export const isAwaitingCodeMarked = (metadata: unknown): boolean =>
  parseInviteMetadata(metadata)[INVITE_AWAITING_CODE_KEY] === true;

/** The permissions that the invitation changes, or null if it has exactly those of its roles. */
export const extractInviteFormValues = (metadata: unknown): PermissionFormValues | null => {
  const formValues = unwrapInviteJsonText(parseInviteMetadata(metadata).formValues);
  if (!isRecord(formValues)) return null;
  const kept = Object.entries(formValues).flatMap(([resource, actions]) => {
    const given = isRecord(actions) ? Object.entries(actions).filter(([, value]) => typeof value === 'boolean') : [];
    return given.length > 0 ? [[resource, Object.fromEntries(given) as Record<string, boolean>] as const] : [];
  });
  return kept.length > 0 ? Object.fromEntries(kept) : null;
};
