/*
 * Turns the reasons of a refusal into the people to turn to. Unless the primary reason is a
 * missing permission and the viewer may read the members, nobody is named. Otherwise the
 * permission is resolved for each enabled member from roles and overrides; if the viewer may not
 * read permissions, the owners are listed instead. The list keeps the order of `members`, and it
 * can be empty in the other two tiers as well.
 */
import {
  type AbilityReason,
  MEMBER_ROLES,
  overridesInForce,
  type PermissionOverrideRow,
  ROLE_OF_MEMBER_AR,
  resolvePermissions,
} from '@quorvelane/domain/permissions';
import { getFullName } from '#/utils/getFullName';
import { pickPrimaryReason } from './pickPrimaryReason';

export type ResponsibleParty = { id: string; userId: string; name: string; roleLabel?: string };

/** Who can help: members who hold the permission, or the owners who can grant it, or nobody by name. */
export type ResponsibleParties = { tier: 'members' | 'owners' | 'generic'; people: readonly ResponsibleParty[] };

const NOBODY: ResponsibleParties = { tier: 'generic', people: [] };
const NAMELESS = '(عضو بلا اسم)';

/** The highest of a member's roles. Owners get the article: everybody knows who owns the clinic. */
const nameRole = (roles: readonly string[]) => {
  // The order of `MEMBER_ROLES` sets the rank, not the order of the member's own roles: ['doctor',
  // 'owner'] is labelled as owner. Without a known role the label is undefined.
  const highest = MEMBER_ROLES.find((role) => roles.includes(role));
  return highest === 'owner' ? 'المالك' : highest && ROLE_OF_MEMBER_AR[highest];
};

type Member = {
  id: string;
  user_id: string | null;
  first_name: string | null;
  last_name: string | null;
  roles: readonly string[];
  disabled_at: string | null;
};

type Question = {
  reasons: readonly AbilityReason[];
  organizationId: string;
  members: readonly Member[];
  overrides: ReadonlyMap<string, readonly PermissionOverrideRow[]>;
  /** What the viewer may know of the others. */
  canReadMembers: boolean;
  canReadPermissions: boolean;
};

export const findResponsibleParties = ({
  reasons,
  organizationId,
  members,
  overrides,
  canReadMembers,
  canReadPermissions,
}: Question): ResponsibleParties => {
  const reason = pickPrimaryReason(reasons);
  if (reason?.type !== 'permission' || !canReadMembers) return NOBODY;

  const isOwner = ({ roles }: Member) => roles.includes('owner');
  const holdsPermission = ({ id, user_id, roles }: Member) => {
    // Resolves one member at a time, as the only membership in this one clinic. The MFA state is a
    // constant, so whether members have set up a second factor plays no part in who is listed.
    const { byOrg } = resolvePermissions({
      memberships: [{ organization_id: organizationId, user_organization_association_id: id, roles }],
      overrides: overridesInForce(roles, overrides.get(user_id ?? '') ?? []),
      mfaState: { enabled: false, aal: 'aal2' },
    });
    // A resource or action that wasn't resolved reads as undefined, and only a plain true counts
    // as holding the right.
    return byOrg[organizationId]?.[reason.on]?.[reason.action] === true;
  };
  // The tier tells how the people were chosen, so it must depend on the same flag as the filter
  // below.
  return {
    tier: canReadPermissions ? 'members' : 'owners',
    people: members
      .filter((member) => !member.disabled_at && (canReadPermissions ? holdsPermission(member) : isOwner(member)))
      .map((member) => ({
        id: member.id,
        userId: member.user_id ?? '',
        name: getFullName(member) || NAMELESS,
        roleLabel: nameRole(member.roles),
      })),
  };
};
