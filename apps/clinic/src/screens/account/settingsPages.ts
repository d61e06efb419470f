/*
 * Defines the settings menu as data: the groups with their headings, the shape of an entry, and
 * the ordered list of pages. An entry names its group by key and carries its own conditions, such
 * as a permission, a flag that switches it on, or being for operators. The entries of a group
 * stand next to each other, in the same order as the groups. Flags and the unread count are kept
 * as observables rather than as values read once, so they can change while the app runs.
 */
import type { Observable, ObservableBoolean } from '@legendapp/state';
import type { Ability } from '@quorvelane/domain/permissions';
import type { Href } from 'expo-router';
import BellRing from 'lucide-react-native/icons/bell-ring';
import ClipboardList from 'lucide-react-native/icons/clipboard-list';
import ClipboardPlus from 'lucide-react-native/icons/clipboard-plus';
import Code from 'lucide-react-native/icons/code';
import DatabaseBackup from 'lucide-react-native/icons/database-backup';
import HardDrive from 'lucide-react-native/icons/hard-drive';
import History from 'lucide-react-native/icons/history';
import Hospital from 'lucide-react-native/icons/hospital';
import Info from 'lucide-react-native/icons/info';
import LifeBuoy from 'lucide-react-native/icons/life-buoy';
import MonitorSmartphone from 'lucide-react-native/icons/monitor-smartphone';
import Palette from 'lucide-react-native/icons/palette';
import Receipt from 'lucide-react-native/icons/receipt';
import ShieldCheck from 'lucide-react-native/icons/shield-check';
import SlidersHorizontal from 'lucide-react-native/icons/sliders-horizontal';
import Tag from 'lucide-react-native/icons/tag';
import User from 'lucide-react-native/icons/user';
import Users from 'lucide-react-native/icons/users';
import Wallet from 'lucide-react-native/icons/wallet';
import type { IconComponent } from '#/components/Icon';
import { isDevToolsEnabled$ } from '#/library/flags/devFeatureFlags';
import { supportUnreadCount$ } from '#/library/support/store/unreadCount';
import { DentalProthesis } from '#/records/labs/DentalProthesis';
import { areWalletsSettingsEnabled$ } from '#/records/money/wallets/walletGates';
import { DentalChair } from '#/records/schedules/chairs/DentalChair';

/** The groups of the menu in their order, with their headings. */
export const SETTINGS_GROUPS = {
  clinic: 'العيادة',
  application: 'التطبيق',
  account: 'حسابي',
  help: null,
} as const;

/**
 * The first four required fields are enough for a page without conditions, such as
 * `/settings/about`. The optional ones can be combined: `/settings/wallets` has both an `ability`
 * and an `isOffered$`, so the permission and the flag are separate conditions. `hasOwnRefusal`
 * only has a meaning beside an `ability`, as for `/settings/reminders` and `/settings/history`.
 */
export type SettingsPageEntry = {
  /**
   * The intersection demands both a route that the router's type accepts and the `/settings/`
   * prefix, so a path outside the settings fails to compile. For a page with tabs this stays the
   * parent path: `/settings/labels` is the `href`, and `/settings/labels/patient` the `firstHref`.
   */
  href: Href & `/settings/${string}`;
  /** The first tab of a page with several: links lead there directly, which saves a redirect. */
  firstHref?: Href;
  /**
   * The text itself in Arabic, not a key to look up in translations.
   */
  title: string;
  /**
   * The component, not a rendered element, so that whoever shows the entry decides on size and
   * colour. Icons from lucide and the app's own, such as `DentalChair`, both fit.
   */
  icon: IconComponent;
  /**
   * Derived from the keys of `SETTINGS_GROUPS`: a group added there is accepted here at once, and
   * a misspelt one fails to compile. An entry of `help` belongs to a group whose heading is null.
   */
  group: keyof typeof SETTINGS_GROUPS;
  /** The permission that a member needs to see the page. */
  ability?: Ability;
  /** Whether the page itself explains a missing permission. */
  hasOwnRefusal?: boolean;
  /** Whether only operators of the service see the page. */
  isForOperators?: boolean;
  /** Whether the page exists on this device at all. */
  isOffered$?: ObservableBoolean;
  /** The number of unread messages on the page. */
  unreadCount$?: Observable<number>;
};

/** All pages of the settings menu, in its order. Each has a route file with the name in `href`. */
export const settingsPages: readonly SettingsPageEntry[] = [
  {
    href: '/settings/team',
    firstHref: '/settings/team/members',
    title: 'الفريق الطبي',
    icon: Users,
    group: 'clinic',
    ability: { on: 'team_members', action: 'read' },
  },
  {
    href: '/settings/services',
    title: 'الخدمات',
    icon: ClipboardPlus,
    group: 'clinic',
    ability: { on: 'treatment_types', action: 'view' },
  },
  {
    href: '/settings/labels',
    firstHref: '/settings/labels/patient',
    title: 'الوسوم',
    icon: Tag,
    group: 'clinic',
    ability: { on: 'labels', action: 'view_any' },
  },
  {
    href: '/settings/chairs',
    title: 'الكراسي',
    icon: DentalChair,
    group: 'clinic',
    ability: { on: 'chairs', action: 'read' },
  },
  {
    href: '/settings/labs',
    title: 'المخابر',
    icon: DentalProthesis,
    group: 'clinic',
    ability: { on: 'labs', action: 'view' },
  },
  {
    href: '/settings/wallets',
    title: 'المحافظ',
    icon: Wallet,
    group: 'clinic',
    ability: { on: 'wallets', action: 'manage_any' },
    isOffered$: areWalletsSettingsEnabled$,
  },
  {
    href: '/settings/expense-categories',
    title: 'فئات النفقات',
    icon: Receipt,
    group: 'clinic',
    ability: { on: 'expense_categories', action: 'read' },
  },
  {
    href: '/settings/intake-forms',
    firstHref: '/settings/intake-forms/patient',
    title: 'النماذج',
    icon: ClipboardList,
    group: 'clinic',
    ability: { on: 'forms', action: 'read_any' },
  },
  {
    href: '/settings/reminders',
    title: 'التذكيرات',
    icon: BellRing,
    group: 'clinic',
    ability: { on: 'organization_settings', action: 'view' },
    hasOwnRefusal: true,
  },
  {
    href: '/settings/history',
    title: 'سِجِلّ التغييرات',
    icon: History,
    group: 'clinic',
    ability: { on: 'audit_logs', action: 'read' },
    hasOwnRefusal: true,
  },
  {
    href: '/settings/backups',
    title: 'النسخ الاحتياطي',
    icon: DatabaseBackup,
    group: 'clinic',
    ability: { on: 'org_backups', action: 'read' },
  },
  { href: '/settings/application', title: 'إعدادات التطبيق', icon: SlidersHorizontal, group: 'application' },
  { href: '/settings/appearance', title: 'المظهر', icon: Palette, group: 'application' },
  { href: '/settings/storage', title: 'التخزين', icon: HardDrive, group: 'application' },
  { href: '/settings/about', title: 'حول التطبيق', icon: Info, group: 'application' },
  {
    href: '/settings/developer',
    title: 'خيارات المطوّرين',
    icon: Code,
    group: 'application',
    isOffered$: isDevToolsEnabled$,
  },
  { href: '/settings/profile', title: 'الملف الشخصي', icon: User, group: 'account' },
  { href: '/settings/security', title: 'الأمان', icon: ShieldCheck, group: 'account' },
  { href: '/settings/linked-devices', title: 'الأجهزة المرتبطة', icon: MonitorSmartphone, group: 'account' },
  {
    href: '/settings/support',
    title: 'الدعم الفنّي',
    icon: LifeBuoy,
    group: 'help',
    unreadCount$: supportUnreadCount$,
  },
  {
    href: '/settings/superadmin',
    title: 'إدارة المنصّة',
    icon: Hospital,
    group: 'help',
    isForOperators: true,
  },
];
