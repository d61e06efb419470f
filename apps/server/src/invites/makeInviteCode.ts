import { randomInt } from 'node:crypto';
import { INVITE_CODE_LENGTH, INVITE_CODE_TTL_MS } from '@quorvelane/domain/teamPolicies';
import type { Services } from '../services.ts';

/** A code that no other invitation has, as columns of the one that gets it. */
export const makeInviteCode = ({ rows }: Pick<Services, 'rows'>): { code: string; code_expires_at: string } => {
  const code = String(randomInt(10 ** INVITE_CODE_LENGTH)).padStart(INVITE_CODE_LENGTH, '0');
  if (rows.find('user_organization_invites', { code }).length > 0) return makeInviteCode({ rows });
  return { code, code_expires_at: new Date(Date.now() + INVITE_CODE_TTL_MS).toISOString() };
};
