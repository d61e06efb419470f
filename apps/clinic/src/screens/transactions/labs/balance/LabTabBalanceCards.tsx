/*
 * Turns the filters of a tab into a balance by currency and hands it to the shared cards. The
 * page's state becomes a scope, the scope and the basis become a query, and its rows become
 * balances. The dates, the filtered mark and the basis given to the cards come from the same
 * deferred `asked` as the amounts, so text and figures change together.
 */
import { useDeferredValue, useMemo } from 'react';
import { useLiveSuspenseQuery } from '#/library/data/liveQueries';
import { toCurrencyBalance } from '#/records/ledger/patientBalance/balanceState';
import { AccountBalanceCards } from '#/screens/transactions/accounts/balance/AccountBalanceCards';
import { type LabTab, labBalanceScope } from '../labPage';
import { useLabPage } from '../useLabPage';
import { createBuildLabBalanceQuery } from './createBuildLabBalanceQuery';
import { LabPaidBasisLink } from './LabPaidBasisLink';
import { useLabPaidBasis } from './useLabPaidBasis';

const LABELS = { total: 'الإجمالي', paid: 'المدفوع', remaining: 'المتبقّي للمخبر', overpaid: 'مدفوع زيادة' };

/** The balance above a tab of a lab's account, by that tab's filters. */
export function LabTabBalanceCards({ tab }: { tab: LabTab }) {
  const { state, labId } = useLabPage();
  // The menu gets this basis undeferred, so a new choice shows there at once while the amounts may
  // still follow.
  const { isChoiceEnabled, paidBasis, setPaidBasis } = useLabPaidBasis();
  const isPayments = tab === 'transactions';
  // The member's choice applies to the payments only; the tab of the work stays on `paidAt`.
  const basis = isPayments ? paidBasis : 'paidAt';
  // The former amounts stay until the next are there.
  const asked = useDeferredValue(
    useMemo(() => ({ scope: labBalanceScope(state, tab), basis, labId }), [state, tab, basis, labId]),
  );
  // `asked` changes only with the tab, the state, the basis or the lab, so other renders keep the
  // same builder.
  const build = useMemo(() => createBuildLabBalanceQuery(asked.labId, asked.scope, asked.basis), [asked]);
  const { data } = useLiveSuspenseQuery(build, 'lab:balance');
  const balances = useMemo(() => data.map(toCurrencyBalance), [data]);
  return (
    <AccountBalanceCards
      balances={balances}
      labels={LABELS}
      dates={asked.scope?.tab === 'transactions' ? asked.scope.filters.dates : undefined}
      isFiltered={asked.scope !== null}
      paidBasis={asked.basis}
      menu={
        isPayments &&
        isChoiceEnabled && (
          <LabPaidBasisLink testID="lab-paid-basis" paidBasis={paidBasis} onPaidBasisChange={setPaidBasis} />
        )
      }
    />
  );
}
