/*
 * Defines the entries of the console's start page: where each leads, how it is described and which
 * permission reveals it. The start page filters the entries by permission and renders what is
 * left, so a new section needs only an entry here to be listed. Hiding an entry merely removes the
 * link; the signup reviews screen, for one, checks its permission again by itself. Each permission
 * here must therefore agree with the one its screen asks for.
 */
import type { PlatformPermission } from '@quorvelane/domain/platformPermissions';
import type { Href } from 'expo-router';
import Copy from 'lucide-react-native/icons/copy';
import Funnel from 'lucide-react-native/icons/funnel';
import Hospital from 'lucide-react-native/icons/hospital';
import Layers from 'lucide-react-native/icons/layers';
import Megaphone from 'lucide-react-native/icons/megaphone';
import Store from 'lucide-react-native/icons/store';
import UserCheck from 'lucide-react-native/icons/user-check';
import UserCog from 'lucide-react-native/icons/user-cog';
import UserRoundSearch from 'lucide-react-native/icons/user-round-search';
import Users from 'lucide-react-native/icons/users';
import type { IconComponent } from '#/components/Icon';
import { CLONE_COPY } from '../clone/cloneTexts';
import { superadminPaths } from '../frame/superadminPaths';

/**
 * Two sections may share a permission: the clone and store review entries both need `read` on
 * `demo_accounts`, so they appear or disappear together. Every entry asks for `read`, since the
 * start page only leads to a section; rights to change things are a matter for its screen.
 */
type Section = {
  /**
   * Narrowed to a string because an `Href` can also be an object, while the start page splits the
   * path to build a test id. It also serves as the React key there, so it must be unique within
   * its group.
   */
  href: Href & string;
  /**
   * Shown as the row's main text. A group's own title, by contrast, is also its React key and its
   * accessible name, so no two groups may have the same one.
   */
  title: string;
  /** What it is for. */
  text: string;
  /**
   * The component itself, not a rendered element: the start page passes it to `Icon`, which sets
   * size and colour alike for all rows.
   */
  icon: IconComponent;
  /** The permission that an operator needs to see it. */
  permission: PlatformPermission;
};

/** The console's sections, in the order in which they are shown. */
export const consoleSections: readonly { title: string; sections: readonly Section[] }[] = [
  {
    title: 'العيادات والمستخدمون',
    sections: [
      {
        href: superadminPaths.users,
        title: 'المستخدمون',
        text: 'حساب بالاسم أو البريد أو الهاتف، ومعلومات دخوله',
        icon: UserRoundSearch,
        permission: { on: 'users', action: 'read' },
      },
      {
        href: superadminPaths.clinics,
        title: 'العيادات',
        text: 'كل عيادة ومالكها ومشرفوها',
        icon: Hospital,
        permission: { on: 'organizations', action: 'read' },
      },
      {
        href: superadminPaths.teamMembers,
        title: 'أعضاء فرق العيادات',
        text: 'تفعيل عضو أو تعطيله',
        icon: Users,
        permission: { on: 'team_members', action: 'read' },
      },
      {
        href: superadminPaths.signupReviews,
        title: 'مراجعة الحسابات الجديدة',
        text: 'حسابات رجّح النظام أنها غير حقيقية',
        icon: UserCheck,
        permission: { on: 'signup_reviews', action: 'read' },
      },
      {
        href: superadminPaths.signupGate,
        title: 'بوّابة التسجيل',
        text: 'نطاقات البريد التي لا يُنشأ منها حساب',
        icon: Funnel,
        permission: { on: 'signup_gate', action: 'read' },
      },
      {
        href: superadminPaths.clone,
        title: CLONE_COPY.section.title,
        text: CLONE_COPY.section.subtitle,
        icon: Copy,
        permission: { on: 'demo_accounts', action: 'read' },
      },
      {
        href: superadminPaths.appReview,
        title: 'مراجعة المتجر',
        text: 'عيادات وحسابات تجريبية لمراجعي المتاجر',
        icon: Store,
        permission: { on: 'demo_accounts', action: 'read' },
      },
    ],
  },
  {
    title: 'إعدادات المنصّة',
    sections: [
      {
        href: superadminPaths.alerts,
        title: 'تنبيهات النظام',
        text: 'سطر يظهر لكل المستخدمين',
        icon: Megaphone,
        permission: { on: 'system_alerts', action: 'read' },
      },
      {
        href: superadminPaths.clientCapabilities,
        title: 'توافق إصدارات التطبيق',
        text: 'ما يدعمه كل إصدار ما زال مستعملًا',
        icon: Layers,
        permission: { on: 'client_capabilities', action: 'read' },
      },
    ],
  },
  {
    title: 'الحوكمة والتدقيق',
    sections: [
      {
        href: superadminPaths.admins,
        title: 'مشرفو المنصّة',
        text: 'من يدخل إلى هنا، وبأي صلاحيات',
        icon: UserCog,
        permission: { on: 'admins', action: 'read' },
      },
    ],
  },
];
