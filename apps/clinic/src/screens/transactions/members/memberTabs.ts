/*
 * Ties the tab keys of a member's account to their labels and components. `getHref` is left out of
 * the type, so whoever renders the tabs has to supply the links.
 */
import type { TabDescriptor } from '../../../components/tabs/SwipeableTabContent';
import type { MemberTab } from './memberPage';
import { MemberTransactionsTab } from './payments/MemberTransactionsTab';
import { MemberTreatmentsTab } from './treatments/MemberTreatmentsTab';

type Tab = Omit<TabDescriptor, 'getHref'> & { key: MemberTab };

export const memberTabs: readonly Tab[] = [
  { key: 'treatments', label: 'المعالجات', Component: MemberTreatmentsTab },
  { key: 'transactions', label: 'الدفعات', Component: MemberTransactionsTab },
];
