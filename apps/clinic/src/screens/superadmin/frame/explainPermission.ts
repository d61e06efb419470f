import type { Permission } from '@quorvelane/domain/permissions';
import { PLATFORM_ROLE_DEFAULTS, type PlatformRole } from '@quorvelane/domain/platformPermissions';

/** The roles' names within a sentence, with their article. Lists of roles say "موزّع". */
const NAMES: Record<PlatformRole, string> = {
  superadmin_owner: 'مالك المنصّة',
  superadmin_reseller: 'الموزّع',
  superadmin_support: 'الدعم الفنّي',
};
const lists = new Intl.ListFormat('ar');

/** The roles that include a permission. */
export const rolesHolding = ({ on, action }: Permission): PlatformRole[] =>
  (Object.keys(PLATFORM_ROLE_DEFAULTS) as PlatformRole[]).filter((role) =>
    PLATFORM_ROLE_DEFAULTS[role].some((granted) => granted.on === on && granted.action === action),
  );

/** Says which roles have a permission that the operator lacks. */
export const explainPermission = (permission: Permission): string => {
  const roles = rolesHolding(permission);
  if (roles.length === 0) return 'هذا الإجراء غير متاح لأي دور على المنصّة.';
  const names = lists.format(roles.map((role) => NAMES[role]));
  return `هذا الإجراء متاح عادةً لـ: ${names}. اطلب من مالك المنصّة منحك الصلاحية إن كنت بحاجة إليه.`;
};
