/*
 * Shows the account with one lab: its face and name, its two tabs, the balance above them and a
 * layer for paying. The page's URL state, the right to pay and `openPayment` go down through
 * `LabPageProvider`, so what lies below works on one shared state. The payment layer sits beside
 * the page and not in a tab, and is mounted once it is wanted.
 */
import type { Ability } from '@quorvelane/domain/permissions';
import FlaskConical from 'lucide-react-native/icons/flask-conical';
import { Suspense, useMemo, useState } from 'react';
import { View } from 'react-native';
import { Icon } from '#/components/Icon';
import { useLazyLayer } from '#/components/layers/useLazyLayer';
import { lazyPart } from '#/components/lazyPart';
import type { TabDescriptor } from '#/components/tabs/SwipeableTabContent';
import { useUrlState } from '#/library/lists/urlState/useUrlState';
import { useDefaultCurrency } from '#/library/locale/clinicCurrencies';
import { useCan } from '#/library/permissions/useCan';
import { useOrganization } from '#/library/user/organizationContext';
import { AccountPage } from '../accounts/AccountPage';
import { useAccountTabs } from '../accounts/useAccountTabs';
import { LabTabBalanceCards } from './balance/LabTabBalanceCards';
import { type LabTab, labPageParsers } from './labPage';
import { LabTransactionsTab } from './payments/LabTransactionsTab';
import { useEmptyLabTabs } from './useEmptyLabTabs';
import { LabPageProvider, type LabWorkToPay } from './useLabPage';
import { LabWorkItemsTab } from './workItems/LabWorkItemsTab';

/**
 * The module is imported only when the layer is needed. It exports by name, so the export is
 * handed on as `default`, the shape that lazy loading expects.
 */
const LabPaymentLayer = lazyPart(async () => ({
  default: (await import('./quickPayment/LabPaymentLayer')).LabPaymentLayer,
}));

/**
 * Links are left out because they depend on the lab's id, which isn't known at this level;
 * `useAccountTabs` gets the base path instead.
 */
type Tab = Omit<TabDescriptor, 'getHref'> & { key: LabTab };

const labTabs: readonly Tab[] = [
  { key: 'work-items', label: 'الأعمال المخبرية', Component: LabWorkItemsTab },
  { key: 'transactions', label: 'الدفعات', Component: LabTransactionsTab },
];

/**
 * One constant for both the flag in the context and the button in the header, so they can't come
 * to ask for different rights.
 */
const PAY_LAB: Ability = { on: 'transactions', action: 'add_any' };

const face = (
  <View className="size-9 items-center justify-center rounded-full bg-primary-100">
    <Icon as={FlaskConical} className="size-5 text-primary-700" />
  </View>
);

/** The clinic's account with one lab. */
export function LabFinancialContent({ lab: { id, name } }: { lab: { id: string; name: string | null } }) {
  const { organizationId } = useOrganization();
  const [state, setState] = useUrlState(labPageParsers, organizationId);
  const canPayLab = useCan(PAY_LAB).ok;
  const completelyEmptyTabs = useEmptyLabTabs(id, state);
  const defaultCurrency = useDefaultCurrency();
  // `isWanted` decides whether the layer is mounted at all, `isOpen` is what the mounted layer is
  // told.
  const { open, close, isOpen, isWanted } = useLazyLayer();
  // The work from which the payment was opened, or undefined if it was opened from the header.
  const [paidFirst, setPaidFirst] = useState<LabWorkToPay>();
  const labName = name ?? '';
  // Memoized because a new object would render every reader of the context again. `setPaidFirst`
  // isn't among the dependencies, as React keeps state setters stable.
  const page = useMemo(
    () => ({
      labId: id,
      labName,
      state,
      setState,
      completelyEmptyTabs,
      canPayLab,
      // Sets the work on each call, even to undefined, so a payment opened from the header doesn't
      // start with the work of an earlier one. The header calls this through an arrow without
      // arguments, or the press event would be taken for a work item.
      openPayment: (item?: LabWorkToPay) => {
        setPaidFirst(item);
        open();
      },
    }),
    [id, labName, state, setState, completelyEmptyTabs, canPayLab, open],
  );
  const tabs = useAccountTabs({ basePath: `/transactions/labs/${id}`, tabs: labTabs, parsers: labPageParsers });
  return (
    <LabPageProvider value={page}>
      <AccountPage
        name={labName}
        face={face}
        tabs={tabs}
        entityId={id}
        payment={{ ability: PAY_LAB, onPress: () => page.openPayment() }}
        renderBalance={(tab) => <LabTabBalanceCards tab={tab as LabTab} />}
      />
      {isWanted && (
        <Suspense fallback={null}>
          <LabPaymentLayer
            about={labName}
            labId={id}
            organizationId={organizationId}
            defaultCurrency={defaultCurrency}
            preselect={paidFirst}
            isOpen={isOpen}
            onClose={close}
          />
        </Suspense>
      )}
    </LabPageProvider>
  );
}
