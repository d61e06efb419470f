import { toWesternDigits } from '../arabic.ts';
import { HOUR_MS } from '../durations.ts';

export const INVITE_CODE_LENGTH = 8;
export const INVITE_CODE_TTL_MS = 2 * HOUR_MS;

export const INVITE_SUPERSEDED_CLOSED_REASON = 'joined_via_other_invite';
export const INVITE_EXPIRED_CLOSED_REASON = 'expired_replaced';
export const INVITE_INVITER_LEFT_CLOSED_REASON = 'inviter_left';
export const INVITE_AUTHORIZER_LEFT_CLOSED_REASON = 'authorizer_left';

/** Why the server refuses to make, change or accept an invitation; it arrives as `error.data.inviteReason`. */
export const INVITE_REFUSAL_REASONS = [
  'expired',
  'answered',
  'missing_contact',
  'invalid_email',
  'invalid_phone',
  'code_invite_contact',
  'email_already_set',
  'phone_already_set',
  'duplicate_contact',
  'member_email',
  'member_phone',
  'member_disabled_email',
  'member_disabled_phone',
  'member_unavailable_email',
  'member_unavailable_phone',
  'already_member',
  'membership_disabled',
  'inviter_left',
  'authorizer_left',
] as const;
export type InviteRefusalReason = (typeof INVITE_REFUSAL_REASONS)[number];

/** Blanks, dashes, and the invisible direction marks that come along when a code is copied from a message. */
const BETWEEN_DIGITS = /[\s\-_.\u200e\u200f\u202a-\u202e\u2066-\u2069]/g;

/** The eight digits of a typed or pasted code, or null. */
export const normalizeInviteCodeInput = (text: string | null | undefined): string | null => {
  const digits = toWesternDigits(text ?? '').replace(BETWEEN_DIGITS, '');
  return /^[0-9]{8}$/.test(digits) ? digits : null;
};

export const isInviteRefusalReason = (value: unknown): value is InviteRefusalReason =>
  INVITE_REFUSAL_REASONS.includes(value as InviteRefusalReason);

const dataOf = (error: unknown): Record<string, unknown> =>
  ((error as { data?: unknown } | null | undefined)?.data ?? {}) as Record<string, unknown>;

export const inviteRefusalReasonOf = (error: unknown): InviteRefusalReason | null => {
  const { inviteReason } = dataOf(error);
  return isInviteRefusalReason(inviteReason) ? inviteReason : null;
};

/** How long to wait before the next attempt, if the server has said so. */
export const retryAfterSecondsOf = (error: unknown): number | undefined => {
  const { retryAfterSeconds } = dataOf(error);
  return typeof retryAfterSeconds === 'number' && Number.isFinite(retryAfterSeconds) && retryAfterSeconds >= 0
    ? retryAfterSeconds
    : undefined;
};

export const isPlausibleEmail = (text: string): boolean => /^[^@\s]+@[^@\s.]+(\.[^@\s.]+)+$/.test(text.trim());
