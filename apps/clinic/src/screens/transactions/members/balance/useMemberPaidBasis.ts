/*
 * Supplies the basis by which a member's payouts are assigned to months. A stored preference is
 * combined with a feature flag; while the flag rules out the choice, "work" applies whatever was
 * stored.
 */
import { useValue } from '@legendapp/state/react';
import { isMonthPaidBasisChoiceEnabled$, resolveMonthPaidBasisChoiceEnabled } from '#/library/flags/featureFlags';
import { userSetting$ } from '#/library/storage/userSetting';
import { type PaidBasisPreference, usePaidBasis } from '#/screens/transactions/accounts/balance/usePaidBasis';

export const memberPaidBasisPreference$ = userSetting$<PaidBasisPreference>('memberPage.monthPaidBasis.v1', {});

export const useMemberPaidBasis = () =>
  usePaidBasis(memberPaidBasisPreference$, {
    isChoiceEnabled: resolveMonthPaidBasisChoiceEnabled(useValue(isMonthPaidBasisChoiceEnabled$)),
    fixedBasis: 'work',
    event: 'transaction:member_paid_basis_changed',
  });
