/*
 * Pairs the two tab keys of the lab page with their Arabic labels and the components that draw
 * them, work items before payments.
 */
import type { TabDescriptor } from '../../../components/tabs/SwipeableTabContent';
import type { LabTab } from './labPage';
import { LabTransactionsTab } from './payments/LabTransactionsTab';
import { LabWorkItemsTab } from './workItems/LabWorkItemsTab';

type Tab = Omit<TabDescriptor, 'getHref'> & { key: LabTab };

export const labTabs: readonly Tab[] = [
  { key: 'work-items', label: 'الأعمال المخبرية', Component: LabWorkItemsTab },
  { key: 'transactions', label: 'الدفعات', Component: LabTransactionsTab },
];
