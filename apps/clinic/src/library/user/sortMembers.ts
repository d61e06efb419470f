/*
 * Prepares membership rows for display: rows without a user are dropped, roles are parsed, and the
 * comparison moves to its next key only when the one before gives 0. `filter` and `map` make new
 * arrays, so sorting leaves the caller's rows alone.
 */
import { parseRoles } from '@quorvelane/domain/permissions';

type Named = { user_id: string | null; first_name: string | null; roles: string | null };

/** The viewer first, then members by first name, then those without one. */
export const sortMembers = <Member extends Named>(members: readonly Member[], viewerId: string) =>
  members
    .filter((member) => member.user_id !== null)
    .map((member) => ({ ...member, roles: parseRoles(member.roles) }))
    .sort(
      (a, b) =>
        Number(b.user_id === viewerId) - Number(a.user_id === viewerId) ||
        Number(Boolean(b.first_name)) - Number(Boolean(a.first_name)) ||
        (a.first_name && b.first_name ? a.first_name.localeCompare(b.first_name) : 0),
    );
