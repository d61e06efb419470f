import type { PlatformPermission } from '@quorvelane/domain/platformPermissions';
import type { Href } from 'expo-router';
import Layers from 'lucide-react-native/icons/layers';
import Megaphone from 'lucide-react-native/icons/megaphone';
import UserCog from 'lucide-react-native/icons/user-cog';
import UserRoundSearch from 'lucide-react-native/icons/user-round-search';
import type { IconComponent } from '../../../components/Icon';
import { superadminPaths } from '../frame/superadminPaths';

type Section = {
  href: Href & string;
  title: string;
  /** What it is for. */
  text: string;
  icon: IconComponent;
  /** What an operator must hold to see it. */
  permission: PlatformPermission;
};

/** What the console consists of, in its order. */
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
