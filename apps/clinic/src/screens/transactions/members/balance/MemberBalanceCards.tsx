/*
 * Loads a member's balances and hands them to the shared cards, one entry per currency. Each entry
 * pairs the overall sums with those of the period, and the scope, the paid basis and the
 * unrealized switch all shape the query. The menu takes one of two forms: with a choice of paid
 * basis, the unrealized switch becomes an item inside it; without one, it stands alone.
 */
import { useMemo } from 'react';
import { useLiveSuspenseQuery } from '#/library/data/liveQueries';
import { AccountBalanceCards } from '#/screens/transactions/accounts/balance/AccountBalanceCards';
import type { PaidBasis } from '#/screens/transactions/accounts/balance/usePaidBasis';
import type { MemberBalanceScope } from '../memberPage';
import { createBuildMemberBalanceQuery } from './createBuildMemberBalanceQuery';
import { MemberPaidBasisLink } from './MemberPaidBasisLink';
import { drawUnrealizedItem, UnrealizedMenu } from './UnrealizedMenu';

const OVERPAID = 'مدفوع زيادة';
const LABELS = { total: 'حصة الطبيب', paid: 'المدفوع للطبيب', remaining: 'المتبقي للطبيب', overpaid: OVERPAID };
/**
 * The same four keys as LABELS, addressed to members who look at their own account.
 */
const OWN_LABELS = { total: 'حصتك', paid: 'المدفوع لك', remaining: 'المتبقي لك', overpaid: OVERPAID };

type Props = {
  memberId: string;
  isViewingSelf: boolean;
  includeUnrealized: boolean;
  onToggleUnrealized: () => void;
  /**
   * Null when nothing narrows the balance; the cards are then told that they are not filtered.
   * Only a scope of the transactions tab passes its dates on to them.
   */
  scope: MemberBalanceScope;
  paidBasis: PaidBasis;
  /** Absent while the choice is disabled. */
  onPaidBasisChange?: (basis: PaidBasis) => void;
};

/** What a member has earned, has been paid, and has still to get. */
export function MemberBalanceCards({
  memberId,
  isViewingSelf,
  includeUnrealized,
  onToggleUnrealized,
  scope,
  paidBasis,
  onPaidBasisChange,
}: Props) {
  // Rebuilt only when an input changes, so an unrelated render keeps the same query.
  const build = useMemo(
    () => createBuildMemberBalanceQuery(memberId, includeUnrealized, scope, paidBasis),
    [memberId, includeUnrealized, scope, paidBasis],
  );
  // Suspends while loading, so the code below can count on data, and a Suspense boundary is needed
  // above.
  const { data } = useLiveSuspenseQuery(build, 'member:balance');
  const balances = useMemo(
    () =>
      data.map((row) => ({
        currency: row.currency,
        balance: { total: row.total_share, paid: row.paid },
        period: { total: row.period_share, paid: row.period_paid },
      })),
    [data],
  );
  const unrealized = { isIncluded: includeUnrealized, onToggle: onToggleUnrealized };
  return (
    <AccountBalanceCards
      balances={balances}
      labels={isViewingSelf ? OWN_LABELS : LABELS}
      dates={scope?.tab === 'transactions' ? scope.filters.dates : undefined}
      isFiltered={scope !== null}
      paidBasis={paidBasis}
      menu={
        onPaidBasisChange ? (
          <MemberPaidBasisLink
            testID="member-paid-basis"
            includeUnrealized={includeUnrealized}
            paidBasis={paidBasis}
            onPaidBasisChange={onPaidBasisChange}
          >
            {drawUnrealizedItem(unrealized)}
          </MemberPaidBasisLink>
        ) : (
          <UnrealizedMenu {...unrealized} testID="unrealized-menu" />
        )
      }
    />
  );
}
