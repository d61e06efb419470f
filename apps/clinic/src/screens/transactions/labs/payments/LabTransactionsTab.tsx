/*
 * Draws the payments made to a lab by handing the shared AccountPayments screen what is particular
 * to labs: the query conditions, the pills, the export columns and the texts. The filters live in
 * the state from useLabPage. The conditions, the hasFilters flag and the filters prop are all
 * derived from that one state, so the list and what is said about it agree.
 */
import { clearKeys } from '#/library/lists/selections';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useTracking } from '#/library/tracking/useTracking';
import { useOrganization } from '#/library/user/organizationContext';
import { AccountPayments } from '#/screens/transactions/accounts/payments/AccountPayments';
import { hasTabFilters, TRANSACTIONS_TAB_FILTER_KEYS, transactionsTabFilters } from '../labPage';
import { LabTabPills } from '../pills/LabTabPills';
import { useLabPage } from '../useLabPage';
import { labPayments } from './labPayments';
import { labTransactionsExportConfig } from './labTransactionsExport';

/** What the clinic paid the lab. */
export function LabTransactionsTab() {
  const { organizationId } = useOrganization();
  const { locale } = useLocale();
  const { trackEvent } = useTracking();
  const { labId, labName, state, setState, completelyEmptyTabs } = useLabPage();
  // The state holds the filters of both tabs. The x-keys belong to the payments, while the w-keys
  // filter the work items and must stay out of here.
  const { xPatients, xServices, xFrom, xTo, xCur } = state;
  return (
    <AccountPayments
      account={{ kind: 'lab', id: labId, name: labName }}
      payments={labPayments({ organizationId, labId, filters: transactionsTabFilters(state) })}
      filters={{ xPatients, xServices, xFrom, xTo, xCur }}
      hasFilters={hasTabFilters(state, 'transactions')}
      onClearFilters={() => setState(clearKeys(TRANSACTIONS_TAB_FILTER_KEYS))}
      pills={<LabTabPills tab="transactions" />}
      exportConfig={labTransactionsExportConfig(locale)}
      isEmpty={completelyEmptyTabs.transactions}
      emptyText="يظهر هنا كلّ ما تدفعه العيادة لهذا المخبر."
      onExpenseCorrected={(transactionId) => trackEvent('lab_transaction:updated', { transactionId, labId })}
    />
  );
}
