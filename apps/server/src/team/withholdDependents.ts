import { randomUUID } from 'node:crypto';
import type { StoredRow } from '@quorvelane/domain/tables';
import { withheldDependents } from '@quorvelane/domain/teamPolicies';
import type { MemberChange, MemberPlace } from './changeMember.ts';

/** The overrides that deny a member permissions because others on which they depend are denied. */
export const withholdDependents = (
  { organizationId, userId }: MemberPlace,
  roles: readonly string[],
  overrides: readonly StoredRow<'permission_overrides'>[],
): MemberChange[] => {
  const at = new Date().toISOString();
  return withheldDependents(organizationId, roles, overrides).map(({ on, action }) => {
    const known = overrides.find((override) => override.on === on && override.action === action);
    const times = { created_at: known?.created_at ?? at, updated_at: at };
    const row = { organization_id: organizationId, user_id: userId, on, action, effect: 'deny', ...times };
    return { table: 'permission_overrides', id: known?.id ?? randomUUID(), row };
  });
};
