import type { AbilityReason } from '@quorvelane/domain/permissions';
import { isAwaitingCodeMarked } from '@quorvelane/domain/teamPolicies';
import type { InviteRow } from '../inviteRow';

/** The server's answer about an invitation's code. `code` is null once the invitation was answered. */
export type CodeRecord = { code: string | null; codeExpiresAt: string | null };
/** A new code that was created from this device. */
export type MintedCode = { code: string; codeExpiresAt: string };
/** Why the code could not be read: refused to this member, or anything else. */
export type CodeFetchError = 'forbidden' | 'other';

export type ShownCodeDecision =
  | { kind: 'show'; code: CodeRecord | null }
  /** The code was read before, but the user may no longer see it. */
  | { kind: 'withdrawn' }
  /** There is a newer code, which could not be read. */
  | { kind: 'changed' };

export type ReadOnlyState = 'clinic_locked' | 'record';
/** Whether the user may add members to the team. */
export type InviteAccess = { kind: 'held' } | { kind: 'not_held' } | { kind: 'read_only'; state: ReadOnlyState };

export type CodeUnavailableReason =
  'unavailable' | 'changed' | 'no_permission' | 'lost_permission' | 'read_only' | 'forbidden' | 'withdrawn';

/** "answered": the server knows of an answer, but the synced row doesn't say which yet. */
export type AnsweredInviteState = 'accepted' | 'declined' | 'answered';

type Expiry = string | null | undefined;

export const isNewerExpiry = (a: Expiry, b: Expiry): boolean => {
  if (!a) return false;
  if (!b) return true;
  const [first, second] = [Date.parse(a), Date.parse(b)];
  if (Number.isNaN(first)) return false;
  return Number.isNaN(second) || first > second;
};

/** The code that was created here, or null once the invitation has a newer one. */
export const mintedCodeStillNewest = (
  invite: Pick<InviteRow, 'code' | 'code_expires_at'>,
  minted: MintedCode | null | undefined,
): MintedCode | null =>
  !minted || (invite.code && isNewerExpiry(invite.code_expires_at, minted.codeExpiresAt)) ? null : minted;

type Known = {
  fetched: CodeRecord | null | undefined;
  minted: MintedCode | null | undefined;
  fetchError: CodeFetchError | null | undefined;
  /** The expiry in the synced row, which shows that there is a new code without containing it. */
  syncedExpiry: Expiry;
};

export const shownCode = ({ fetched, minted, fetchError, syncedExpiry }: Known): ShownCodeDecision => {
  const isMintedNewest = minted && !(fetched?.code && isNewerExpiry(fetched.codeExpiresAt, minted.codeExpiresAt));
  const code = (isMintedNewest ? minted : fetched) ?? null;
  if (code && fetchError === 'forbidden') return { kind: 'withdrawn' };
  if (code && fetchError && isNewerExpiry(syncedExpiry, code.codeExpiresAt)) return { kind: 'changed' };
  return { kind: 'show', code };
};

/** `reasons` of a locked clinic don't say whether the user has the permission; `heldByChecker` does, unless null. */
export const inviteAccess = (reasons: readonly AbilityReason[], heldByChecker: boolean | null): InviteAccess => {
  if (reasons.some(({ type }) => type === 'permission')) return { kind: 'not_held' };
  const readOnly = reasons.find(({ type }) => type === 'org_state' || type === 'record_state');
  if (!readOnly || heldByChecker) return { kind: 'held' };
  if (heldByChecker === false) return { kind: 'not_held' };
  return { kind: 'read_only', state: readOnly.type === 'org_state' ? 'clinic_locked' : 'record' };
};

type Unavailable = { fetchError: CodeFetchError; access: InviteAccess['kind']; heldCode: boolean };

export const codeUnavailableReason = ({ fetchError, access, heldCode }: Unavailable): CodeUnavailableReason => {
  if (fetchError !== 'forbidden') return heldCode ? 'changed' : 'unavailable';
  if (access === 'read_only') return 'read_only';
  if (access === 'not_held') return heldCode ? 'lost_permission' : 'no_permission';
  return heldCode ? 'withdrawn' : 'forbidden';
};

type Answer = { status: string | null; needsCode: boolean; fetched: CodeRecord | null | undefined };

export const answeredInviteState = ({ status, needsCode, fetched }: Answer): AnsweredInviteState | null => {
  if (status === 'accepted') return 'accepted';
  if (status === 'rejected') return 'declined';
  return needsCode && fetched && !fetched.code ? 'answered' : null;
};

type CodeFields = Pick<InviteRow, 'status' | 'code' | 'code_expires_at' | 'invited_email' | 'invited_phone'> & {
  /** As stored text, or parsed. */
  metadata: unknown;
};

/** Whether the invitation is one by code for which no code was created yet. */
export const isAwaitingCodeInvite = (invite: CodeFields): boolean => {
  if (invite.status && invite.status !== 'pending') return false;
  if (invite.code || invite.code_expires_at || invite.invited_email || invite.invited_phone) return false;
  return isAwaitingCodeMarked(invite.metadata);
};
