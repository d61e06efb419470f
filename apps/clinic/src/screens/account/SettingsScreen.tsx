/*
 * Lists links to security, linked devices, support and account deletion, each as a row with an
 * icon, a title and a short explanation. The rows come from one constant list, so adding a page
 * means adding an entry there.
 */
import LifeBuoy from 'lucide-react-native/icons/life-buoy';
import MonitorSmartphone from 'lucide-react-native/icons/monitor-smartphone';
import ShieldCheck from 'lucide-react-native/icons/shield-check';
import UserX from 'lucide-react-native/icons/user-x';
import { Icon } from '../../components/Icon';
import { ListDetailItem } from '../../components/lists/ListDetailItem';
import { SettingsPage } from '../../components/SettingsPage';

/**
 * The `href` also serves as the React key, so it must be unique. With `as const`, each address
 * keeps its literal type instead of widening to string.
 */
const PAGES = [
  {
    href: '/settings/security',
    icon: ShieldCheck,
    title: 'الأمان',
    text: 'كلمة المرور والتحقق بخطوتين ومفاتيح المرور',
  },
  {
    href: '/settings/linked-devices',
    icon: MonitorSmartphone,
    title: 'الأجهزة المرتبطة',
    text: 'تسجيل الدخول على جهاز آخر برمز QR',
  },
  { href: '/settings/support', icon: LifeBuoy, title: 'الحصول على المساعدة', text: 'التواصل مع الدعم الفنّي' },
  { href: '/settings/delete-account', icon: UserX, title: 'حذف الحساب', text: 'بعد مهلة يمكنك التراجع خلالها' },
] as const;

export const SettingsScreen = () => (
  <SettingsPage title="الإعدادات" className="py-2">
    {PAGES.map(({ href, icon, title, text }) => (
      <ListDetailItem
        key={href}
        href={href}
        push
        navigates
        media={<Icon as={icon} className="size-5 text-typography-600" />}
        main={title}
        sub={text}
      />
    ))}
  </SettingsPage>
);
