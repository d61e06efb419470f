/*
 * Two lookup tables that give each permission group and each platform resource its icon component.
 * Both are typed as records over the key unions from the domain package, so a group or resource
 * added there without an icon here fails the type check instead of rendering nothing. Every icon
 * is imported from its own module rather than from the package's index, which keeps the rest of
 * the set out of the bundle.
 */
import type { PlatformPermissionGroup } from '@quorvelane/domain/permissions/platform/platformTexts';
import type { PlatformResource } from '@quorvelane/domain/platformPermissions';
import BadgeCheck from 'lucide-react-native/icons/badge-check';
import BookOpen from 'lucide-react-native/icons/book-open';
import Building2 from 'lucide-react-native/icons/building-2';
import ChartNoAxesColumn from 'lucide-react-native/icons/chart-no-axes-column';
import Coins from 'lucide-react-native/icons/coins';
import DoorOpen from 'lucide-react-native/icons/door-open';
import Drama from 'lucide-react-native/icons/drama';
import FlaskConical from 'lucide-react-native/icons/flask-conical';
import History from 'lucide-react-native/icons/history';
import Hospital from 'lucide-react-native/icons/hospital';
import IdCard from 'lucide-react-native/icons/id-card';
import KeyRound from 'lucide-react-native/icons/key-round';
import Layers from 'lucide-react-native/icons/layers';
import Megaphone from 'lucide-react-native/icons/megaphone';
import Scale from 'lucide-react-native/icons/scale';
import ScrollText from 'lucide-react-native/icons/scroll-text';
import Settings2 from 'lucide-react-native/icons/settings-2';
import ShieldUser from 'lucide-react-native/icons/shield-user';
import User from 'lucide-react-native/icons/user';
import Users from 'lucide-react-native/icons/users';
import type { IconComponent } from '#/components/Icon';

/**
 * Indexed by a group's `key`, not by its title. The three icons here do not recur among the
 * resource icons below.
 */
export const GROUP_ICONS: Readonly<Record<PlatformPermissionGroup['key'], IconComponent>> = {
  clinics: Hospital,
  platform: Settings2,
  governance: Scale,
};

/**
 * Each resource has an icon of its own, so near neighbours stay distinguishable: `users` has the
 * single figure and `team_members` the group.
 */
export const RESOURCE_ICONS: Readonly<Record<PlatformResource, IconComponent>> = {
  organizations: Building2,
  team_members: Users,
  users: User,
  identifiers: IdCard,
  passwords: KeyRound,
  demo_accounts: FlaskConical,
  impersonation: Drama,
  signup_reviews: BadgeCheck,
  signup_gate: DoorOpen,
  system_alerts: Megaphone,
  global_catalogue: BookOpen,
  currency_rates: Coins,
  insights: ChartNoAxesColumn,
  client_capabilities: Layers,
  admins: ShieldUser,
  audit_logs: History,
  tenant_audit_logs: ScrollText,
};
