/*
 * Turns the filters of one tab and the switch for unpaid amounts into the question that the
 * balance cards answer. Filters and rights come from the page context, the payout basis from a
 * stored setting, and the cards hand changes back to both.
 */
import { useDeferredValue, useMemo } from 'react';
import { type MemberTab, memberBalanceScope } from '../memberPage';
import { useMemberPage } from '../useMemberPage';
import { MemberBalanceCards } from './MemberBalanceCards';
import { useMemberPaidBasis } from './useMemberPaidBasis';

/** The balance above a tab of a member's account, by that tab's filters. */
export function MemberTabBalanceCards({ tab }: { tab: MemberTab }) {
  const { state, memberId, isViewingSelf, toggleUnrealized, canSeeOverview } = useMemberPage();
  const { isChoiceEnabled, paidBasis, setPaidBasis } = useMemberPaidBasis();
  const isPayouts = tab === 'transactions';
  // The treatments tab sets no payout period, and without one both bases give the same sums, so
  // the preference is ignored there.
  const basis = isPayouts ? paidBasis : 'paidAt';
  // The former amounts stay until the next are there.
  const asked = useDeferredValue(
    useMemo(
      () => ({ scope: memberBalanceScope(state, tab), includeUnrealized: state.unrealized, paidBasis: basis }),
      [state, tab, basis],
    ),
  );
  // Stands after the hooks, which have to run in the same order on each render.
  if (!canSeeOverview) return null;
  return (
    <MemberBalanceCards
      {...asked}
      memberId={memberId}
      isViewingSelf={isViewingSelf}
      onToggleUnrealized={toggleUnrealized}
      onPaidBasisChange={isPayouts && isChoiceEnabled ? setPaidBasis : undefined}
    />
  );
}
