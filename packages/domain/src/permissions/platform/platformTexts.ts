import type { Permission } from '../registry.ts';
import {
  PLATFORM_PERMISSION_REGISTRY,
  PLATFORM_ROLES,
  type PlatformPermission,
  type PlatformResource,
  type PlatformRole,
} from './platformRegistry.ts';

/** The text of a role beside its operator's name. */
export const PLATFORM_ROLE_LABELS: Readonly<Record<PlatformRole, string>> = {
  superadmin_owner: 'مالك المنصّة',
  superadmin_reseller: 'موزّع',
  superadmin_support: 'دعم فنّي',
};

/** Shown when somebody is given a role. They must agree with `PLATFORM_ROLE_DEFAULTS`. */
export const PLATFORM_ROLE_DESCRIPTIONS: Readonly<Record<PlatformRole, string>> = {
  superadmin_owner: 'صلاحية كاملة على المنصّة، بما فيها إدارة المشرفين',
  superadmin_reseller: 'إنشاء العيادات وحسابات مستخدميها وإدارة أعضاء فرقها',
  superadmin_support: 'دعم المستخدمين وتعديل بياناتهم وتفعيل أعضاء فرق العيادات أو تعطيلهم',
};

/** Roles that are granted by a command on the server, never in the application. */
export const UNASSIGNABLE_PLATFORM_ROLES: readonly PlatformRole[] = ['superadmin_owner'];

/** The roles to choose from, each as a tile. */
export const platformRoleOptions = (testIdPrefix: string) =>
  PLATFORM_ROLES.map((role) => {
    const isDisabled = UNASSIGNABLE_PLATFORM_ROLES.includes(role);
    return {
      value: role,
      label: PLATFORM_ROLE_LABELS[role],
      description: PLATFORM_ROLE_DESCRIPTIONS[role],
      note: isDisabled ? 'لا يُمنح من التطبيق — يُدار مباشرةً في قاعدة البيانات.' : undefined,
      noteTone: 'muted' as const,
      testID: `${testIdPrefix}-${role}`,
      isDisabled,
    };
  });

const RESOURCE_LABELS: Readonly<Record<PlatformResource, string>> = {
  users: 'المستخدمون',
  identifiers: 'بيانات الدخول (البريد والهاتف)',
  passwords: 'كلمات المرور',
  demo_accounts: 'الحسابات التجريبية',
  admins: 'مشرفو المنصّة',
  audit_logs: 'سجلّ تدقيق المنصّة',
  insights: 'التحليلات',
  organizations: 'العيادات',
  impersonation: 'انتحال الهوية',
  tenant_audit_logs: 'سجلّات تدقيق العيادات',
  global_catalogue: 'الفهرس العام',
  currency_rates: 'أسعار الصرف',
  system_alerts: 'تنبيهات النظام',
  team_members: 'أعضاء فرق العيادات',
  signup_reviews: 'مراجعة الحسابات الجديدة',
  signup_gate: 'بوّابة التسجيل',
  client_capabilities: 'توافق إصدارات التطبيق',
};

const ACTION_LABELS: Readonly<Record<PlatformPermission['action'], string>> = {
  read: 'اطّلاع',
  decide: 'البتّ في المراجعة',
  list: 'استعراض',
  search_by_name: 'بحث بالاسم',
  read_all: 'اطّلاع على كل العيادات',
  assign: 'تكليف المشرفين بالعيادات',
  create: 'إنشاء',
  update: 'تعديل',
  delete: 'حذف',
  view: 'عرض',
  grant: 'منح',
  reset: 'إعادة تعيين',
  start: 'بدء',
  disable: 'تعطيل',
  ban: 'حظر وإلغاء حظر',
  transfer_ownership: 'نقل الملكية',
};

/** The label of a key, or the key itself: a newer server may grant what this version has no words for. */
const labelIn = (labels: Readonly<Record<string, string>>, key: string) =>
  (Object.hasOwn(labels, key) && labels[key]) || key;

export const resourceLabel = (on: string) => labelIn(RESOURCE_LABELS, on);
export const actionLabel = (action: string) => labelIn(ACTION_LABELS, action);
export const pairLabel = ({ on, action }: Permission) => `${resourceLabel(on)} — ${actionLabel(action)}`;

export type PlatformPermissionGroup = {
  key: 'clinics' | 'platform' | 'governance';
  title: string;
  resources: readonly PlatformResource[];
};

/** Each resource belongs to exactly one group. */
export const PLATFORM_PERMISSION_GROUPS: readonly PlatformPermissionGroup[] = [
  {
    key: 'clinics',
    title: 'العيادات والمستخدمون',
    resources: [
      'organizations',
      'team_members',
      'users',
      'identifiers',
      'passwords',
      'demo_accounts',
      'impersonation',
      'signup_reviews',
      'signup_gate',
    ],
  },
  {
    key: 'platform',
    title: 'إعدادات المنصّة',
    resources: ['system_alerts', 'global_catalogue', 'currency_rates', 'insights', 'client_capabilities'],
  },
  { key: 'governance', title: 'الحوكمة والتدقيق', resources: ['admins', 'audit_logs', 'tenant_audit_logs'] },
];

export const actionsFor = (on: PlatformResource): readonly string[] => PLATFORM_PERMISSION_REGISTRY[on].actions;

/** All permissions of operators, in the order in which they are shown. */
export const allPlatformPairs = (): readonly Permission[] =>
  PLATFORM_PERMISSION_GROUPS.flatMap(({ resources }) =>
    resources.flatMap((on) => actionsFor(on).map((action) => ({ on, action }))),
  );
