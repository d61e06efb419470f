import type { DiffError, InviteRefusalReason, RoleChangeReason } from '@quorvelane/domain/teamPolicies';
import { TRPCError } from '@trpc/server';

/** What a refusal tells the application beside its code; it arrives as `error.data`. */
export type ErrorDetails = {
  /** The message is a sentence for the user, not a bare code. */
  isUserFacing?: true;
  /** No second factor in this session, or one that was verified too long ago. */
  assuranceReason?: 'mfa_required' | 'mfa_stale';
  retryAfterSeconds?: number;
  inviteReason?: InviteRefusalReason;
  roleChangeReason?: RoleChangeReason | 'MEMBER_INACTIVE';
  /** The rules that a member's new permissions would break. */
  cause?: readonly DiffError[];
};

/**
 * A refusal that is meant for the client. Its message is an Arabic sentence that the application may show as
 * it stands, or nothing; the messages of all other errors stay on the server.
 *
 *     throw new ApiError('TOO_MANY_REQUESTS', { retryAfterSeconds: 30 });
 */
export class ApiError extends TRPCError {
  readonly details: ErrorDetails;

  constructor(code: TRPCError['code'], details: ErrorDetails = {}, message?: string) {
    super({ code, message });
    this.name = 'ApiError';
    this.details = message ? { ...details, isUserFacing: true } : details;
  }
}
