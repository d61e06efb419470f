/*
 * Renders the list of a member's payouts, with filters and an export. The exported component asks
 * for the permission first, which depends on whether viewers look at their own page, and mounts
 * `Payouts` only once it is granted, so none of its hooks run for a refused viewer. `Payouts`
 * takes the filters from the page state and gives them to the query conditions, the export and the
 * pills' shared list alike.
 */
import { clearKeys } from '#/library/lists/selections';
import { useLocale } from '#/library/locale/LocaleProvider';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { useCan } from '#/library/permissions/useCan';
import { useOrganization } from '#/library/user/organizationContext';
import { treatmentFinancialsAbility } from '#/records/treatments/treatmentAbilities';
import { NoAccess } from '#/screens/transactions/accounts/NoAccess';
import { AccountPayments } from '#/screens/transactions/accounts/payments/AccountPayments';
import { readMemberMoney } from '../memberAbilities';
import { hasTabFilters, TRANSACTIONS_TAB_FILTER_KEYS, transactionsTabFilters } from '../memberPage';
import { MemberTabPills } from '../pills/MemberTabPills';
import { useMemberPage } from '../useMemberPage';
import { memberPayouts } from './memberPayouts';
import { memberTransactionsExportConfig } from './memberTransactionsExport';

/** What the clinic paid the member. Without the right to read that, this device has none of it. */
export const MemberTransactionsTab = () =>
  useCan(readMemberMoney(useMemberPage().isViewingSelf)).ok ? <Payouts /> : <NoAccess />;

function Payouts() {
  const { organizationId } = useOrganization();
  const { locale } = useLocale();
  const { memberId, memberName, isViewingSelf, state, setState, completelyEmptyTabs } = useMemberPage();
  const viewerId = usePermissionChecker()?.memberId;
  // Both rights are read here because hooks can't run inside the export's callback for a row.
  const readsOwn = useCan(treatmentFinancialsAbility(true)).ok;
  const readsOthers = useCan(treatmentFinancialsAbility(false)).ok;
  const { xPatients, xTypes, xFrom, xTo, xCur } = state;
  return (
    <AccountPayments
      account={{ kind: 'member', id: memberId, name: memberName }}
      payments={memberPayouts({ organizationId, memberId, filters: transactionsTabFilters(state) })}
      filters={{ xPatients, xTypes, xFrom, xTo, xCur }}
      hasFilters={hasTabFilters(state, 'transactions')}
      onClearFilters={() => setState(clearKeys(TRANSACTIONS_TAB_FILTER_KEYS))}
      pills={<MemberTabPills tab="transactions" />}
      exportConfig={memberTransactionsExportConfig({
        locale,
        // Decided by the treatment's member, not by the page's: on Samer's own page, a payout for
        // a treatment now assigned to Rana falls under `readsOthers`.
        readsPrice: (row) => (row.assigned_organization_member_id === viewerId ? readsOwn : readsOthers),
      })}
      isEmpty={completelyEmptyTabs.transactions}
      emptyText={isViewingSelf ? 'يظهر هنا كلّ ما تدفعه لك العيادة.' : 'يظهر هنا كلّ ما تدفعه العيادة لهذا العضو.'}
    />
  );
}
