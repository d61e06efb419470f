import { MEMBER_ROLES, type MemberRole } from '@quorvelane/domain/permissions/roles';

const HAS_OWN_MONEY: Readonly<Record<MemberRole, boolean>> = {
  owner: true,
  admin: true,
  doctor: true,
  assistant: false,
};

/** Whether a member with these roles can have treatments, and so payments, of their own. */
export const hasOwnMoney = (roles: readonly string[]) =>
  MEMBER_ROLES.some((role) => HAS_OWN_MONEY[role] && roles.includes(role));
