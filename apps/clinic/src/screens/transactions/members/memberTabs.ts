import type { TabDescriptor } from '../../../components/tabs/SwipeableTabContent';
import type { MemberTab } from './memberPage';

type Tab = Omit<TabDescriptor, 'getHref'> & { key: MemberTab };

export const memberTabs: readonly Tab[] = [
  { key: 'treatments', label: 'المعالجات', Component: () => null },
  { key: 'transactions', label: 'الدفعات', Component: () => null },
];
