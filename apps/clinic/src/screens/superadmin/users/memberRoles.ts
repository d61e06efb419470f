import { MEMBER_ROLES, type MemberRole } from '@quorvelane/domain/permissions/roles';
import { mapRole } from '@quorvelane/domain/teamPolicies';
import type { OrganizationMode } from '@quorvelane/superadmin-db/accountForms';

type RoleOption = { value: MemberRole; label: string; testID: string; isDisabled?: boolean };

export const roleLabel = (role: string): string => mapRole(role) ?? role;

/** What somebody can be in a clinic, as operators choose and read it. */
export const ROLE_OPTIONS: readonly RoleOption[] = MEMBER_ROLES.map((value) => ({
  value,
  label: roleLabel(value),
  testID: `role-${value}`,
}));

/** Whoever gets a new clinic owns it, and nobody is made the owner of one that there is. */
export const roleOptionsForMode = (mode: OrganizationMode): readonly RoleOption[] =>
  mode === 'none'
    ? ROLE_OPTIONS
    : ROLE_OPTIONS.map((option) => (option.value === 'owner' ? { ...option, isDisabled: true } : option));

export const defaultRolesForMode = (mode: OrganizationMode): MemberRole[] =>
  mode === 'new' ? ['owner', 'doctor'] : [];

/** The roles without those that the mode doesn't allow, and with the one that it demands. */
export const reconcileRolesForMode = (mode: OrganizationMode, roles: readonly MemberRole[]): MemberRole[] => {
  if (mode === 'none') return [];
  if (mode === 'existing') return roles.filter((role) => role !== 'owner');
  return MEMBER_ROLES.filter((role) => role === 'owner' || roles.includes(role));
};

const lists = new Intl.ListFormat('ar');

/** "طبيب ومدير" */
export const formatRoles = (roles: readonly string[]): string =>
  roles.length === 0 ? 'بلا دور' : lists.format(roles.map(roleLabel));
