import { MEMBER_ROLES, type MemberRole } from '@quorvelane/domain/permissions/roles';
import { mapRole } from '@quorvelane/domain/teamPolicies';
import type { OrganizationMode } from '@quorvelane/superadmin-db/accountForms';

type RoleOption = { value: MemberRole; label: string; testID: string; isDisabled?: boolean };

export const roleLabel = (role: string): string => mapRole(role) ?? role;

/** The roles that operators can choose for a member. */
export const ROLE_OPTIONS: readonly RoleOption[] = MEMBER_ROLES.map((value) => ({
  value,
  label: roleLabel(value),
  testID: `role-${value}`,
}));

/** The owner's role can't be chosen: a new clinic always has it, and an existing one gets no further owner here. */
export const roleOptionsForMode = (mode: OrganizationMode): readonly RoleOption[] =>
  mode === 'none'
    ? ROLE_OPTIONS
    : ROLE_OPTIONS.map((option) => (option.value === 'owner' ? { ...option, isDisabled: true } : option));

export const defaultRolesForMode = (mode: OrganizationMode): MemberRole[] =>
  mode === 'new' ? ['owner', 'doctor'] : [];

/** Drops roles that the mode doesn't allow, and adds the one that it demands. */
export const reconcileRolesForMode = (mode: OrganizationMode, roles: readonly MemberRole[]): MemberRole[] => {
  if (mode === 'none') return [];
  if (mode === 'existing') return roles.filter((role) => role !== 'owner');
  return MEMBER_ROLES.filter((role) => role === 'owner' || roles.includes(role));
};

const lists = new Intl.ListFormat('ar');

/** Roles in one line, as in "طبيب ومدير". */
export const formatRoles = (roles: readonly string[]): string =>
  roles.length === 0 ? 'بلا دور' : lists.format(roles.map(roleLabel));
