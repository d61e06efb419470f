import { Constants, type Enum } from '../enums.ts';
import {
  allPermissions,
  type Permission,
  type PermissionKey,
  permissionKey,
  permissionOf,
  type Resource,
} from './registry.ts';

export type MemberRole = Enum<'user_organization_roles'>;

/** The roles of a clinic's members, the highest first. */
export const MEMBER_ROLES = Constants.public.Enums.user_organization_roles;

/** The roles with which people can be invited, in the order in which they are offered. Owners are never invited. */
export const COLLEAGUE_ROLES = [
  ...MEMBER_ROLES.filter((role) => role !== 'owner' && role !== 'admin'),
  'admin' as const,
];
export type ColleagueRole = (typeof COLLEAGUE_ROLES)[number];

/** The text of a role beside its member's name. */
export const ROLE_OF_MEMBER_AR: Readonly<Record<MemberRole, string>> = {
  owner: 'مالك',
  admin: 'مدير',
  doctor: 'طبيب',
  assistant: 'مساعد',
};

const SET_ORDER: readonly string[] = ['doctor', ...MEMBER_ROLES.filter((role) => role !== 'doctor')];

/** Removes duplicates, and sorts roles in the order in which they are shown; unknown ones are last. */
export const sortRoleSet = <Role extends string>(roles: readonly Role[]): Role[] => {
  // `>>> 0` makes the -1 of unknown roles the largest number.
  const placeOf = (role: string) => SET_ORDER.indexOf(role) >>> 0;
  return [...new Set(roles)].sort((a, b) => placeOf(a) - placeOf(b));
};

const pairs = (...keys: PermissionKey[]): Permission[] => keys.map(permissionOf);
const all = (...resources: Resource[]): Permission[] => allPermissions.filter(({ on }) => resources.includes(on));

/** Reading the lists from which doctors and assistants choose. */
const catalogue = pairs(
  'treatment_types.view',
  'patient_labels.view',
  'treatment_labels.view',
  'chairs.read',
  'patient_intake_forms.read',
  'treatment_forms.read',
  'organization_settings.view',
  'labs.view',
  'expense_categories.read',
  'wallets.read',
);

/** The permissions that a role grants, unless overrides change them. `ROLE_DESCRIPTION_AR` describes them. */
export const ROLE_DEFAULTS: Readonly<Record<MemberRole, readonly Permission[]>> = {
  owner: allPermissions,
  admin: allPermissions.filter(
    (permission) =>
      !['team_member_permissions.write', 'org_backups.read', 'audit_logs.read'].includes(permissionKey(permission)),
  ),
  doctor: [
    ...all('patients', 'own_treatments', 'own_appointments', 'own_transactions', 'own_tasks', 'own_org_expenses'),
    ...pairs('non_own_treatments.read_basic', 'non_own_appointments.read_basic'),
    ...catalogue,
  ],
  assistant: [
    ...all('patients', 'own_tasks', 'non_own_tasks'),
    ...all(
      'own_appointments',
      'non_own_appointments',
      'own_treatments',
      'non_own_treatments',
      'own_transactions',
      'non_own_transactions',
    ).filter(({ action }) => action !== 'delete'),
    ...catalogue,
  ],
};

/** Whether at least one of the roles grants it. */
export const isRoleDefault = (roles: readonly string[], { on, action }: Permission): boolean =>
  roles.some(
    (role) =>
      Object.hasOwn(ROLE_DEFAULTS, role) &&
      ROLE_DEFAULTS[role as MemberRole].some((granted) => granted.on === on && granted.action === action),
  );

export type LockedPermission = Permission & { reason: string };

/** What a member with a role always has: nobody can lock an owner out of the clinic. */
export const LOCKED_ON_BY_TARGET_ROLE: Readonly<Record<MemberRole, readonly LockedPermission[]>> = {
  owner: allPermissions.map((permission) => ({ ...permission, reason: 'OWNER_HAS_ALL' })),
  admin: [],
  doctor: [],
  assistant: [],
};

/** What a member with a role can never have. */
export const LOCKED_OFF_BY_TARGET_ROLE: Readonly<Record<MemberRole, readonly LockedPermission[]>> = {
  owner: [],
  admin: [],
  doctor: [],
  assistant: [],
};

/**
 * The items of a stored list of roles, in any of its forms: a JSON array, items between braces, or items
 * between commas.
 */
export const parseRoles = (value: readonly string[] | string | null | undefined): string[] => {
  if (value === null || value === undefined) return [];
  if (typeof value !== 'string') return value as string[];
  const text = value.trim();
  if (text.startsWith('[')) {
    try {
      const items: unknown = JSON.parse(text);
      if (Array.isArray(items)) return items.filter((item) => typeof item === 'string');
    } catch {
      // Not JSON after all: read as a comma list.
    }
  }
  const items = text.startsWith('{') && text.endsWith('}') ? text.slice(1, -1) : text;
  return items
    .split(',')
    .map((item) => item.trim().replace(/^"(.*)"$/, '$1'))
    .filter(Boolean);
};

/** Turns a list into the text that is stored. Other values stay as they are. */
export const serializeArrayType = <T>(value: T) => (Array.isArray(value) ? JSON.stringify(value) : value);
