/*
 * Lists the clinic's tabs with their texts, icons and the abilities that open them. The list is
 * only data: useOpenTabs filters it by ability without reordering, so its order decides both the
 * bar and the fallback start tab. The dashboard is the exception, since useIsHomeOffered also
 * weighs the window and a build setting. A new tab needs its name in the type below, after which
 * the record in useOpenTabs doesn't compile until it has an entry for it.
 */
import type { Ability } from '@quorvelane/domain/permissions';
import CalendarDays from 'lucide-react-native/icons/calendar-days';
import ChartNoAxesColumn from 'lucide-react-native/icons/chart-no-axes-column';
import ClipboardList from 'lucide-react-native/icons/clipboard-list';
import ContactRound from 'lucide-react-native/icons/contact-round';
import House from 'lucide-react-native/icons/house';
import ListTodo from 'lucide-react-native/icons/list-todo';
import Wallet from 'lucide-react-native/icons/wallet';
import type { IconComponent } from '#/components/Icon';
import { CALENDAR_SCREEN_ABILITIES } from '#/screens/calendar/calendarAbilities';
import { HOME_ABILITIES } from '#/screens/home/homeAbilities';

/**
 * The name is also the first segment of the tab's address: TabButton links to "/" plus the name,
 * and the bottom bar compares the name with the open path. Renaming one therefore means moving its
 * route.
 */
export type Tab = {
  name: 'dashboard' | 'patients' | 'appointments' | 'tasks' | 'treatments' | 'transactions' | 'insights';
  /**
   * Also the button's accessible name, even where the short label is drawn.
   */
  label: string;
  /** The label where there is little room. */
  shortLabel?: string;
  icon: IconComponent;
  /** Whether to mirror the icon, which was drawn for left-to-right texts. */
  isIconMirrored?: boolean;
  /** One of these is enough to open the tab. */
  abilities: readonly Ability[];
};

/** The tabs in the order of the bar. */
export const tabs: readonly Tab[] = [
  { name: 'dashboard', label: 'الرئيسية', icon: House, abilities: HOME_ABILITIES },
  { name: 'patients', label: 'المرضى', icon: ContactRound, abilities: [{ on: 'patients', action: 'view' }] },
  { name: 'appointments', label: 'المواعيد', icon: CalendarDays, abilities: CALENDAR_SCREEN_ABILITIES },
  { name: 'tasks', label: 'المهام', icon: ListTodo, abilities: [{ on: 'tasks', action: 'read_any' }] },
  {
    name: 'treatments',
    label: 'المعالجات',
    icon: ClipboardList,
    isIconMirrored: true,
    abilities: [{ on: 'treatments', action: 'read_any' }],
  },
  {
    name: 'transactions',
    label: 'المعاملات المالية',
    shortLabel: 'المعاملات',
    icon: Wallet,
    abilities: [
      { on: 'transactions', action: 'read_any' },
      { on: 'own_org_expenses', action: 'read' },
    ],
  },
  {
    name: 'insights',
    label: 'الإحصائيات',
    icon: ChartNoAxesColumn,
    isIconMirrored: true,
    abilities: [{ on: 'insights', action: 'view' }],
  },
];
