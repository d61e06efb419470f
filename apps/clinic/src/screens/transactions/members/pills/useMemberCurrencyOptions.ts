/*
 * Offers the currencies for a tab's pill, including those the member's account uses; the query
 * builder is memoized so that it stays the same between renders.
 */
import { useMemo } from 'react';
import { useCurrenciesWith } from '#/screens/transactions/accounts/pills/useCurrenciesWith';
import type { MemberTab } from '../memberPage';
import { createBuildMemberUsedCurrenciesQuery } from './createBuildMemberUsedCurrenciesQuery';

export const useMemberCurrencyOptions = (memberId: string, tab: MemberTab) =>
  useCurrenciesWith(
    useMemo(() => createBuildMemberUsedCurrenciesQuery(memberId, tab), [memberId, tab]),
    `member:${tab}:currencies`,
  );
