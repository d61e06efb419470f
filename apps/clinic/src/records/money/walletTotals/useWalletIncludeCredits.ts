import { useMutation } from '@tanstack/react-query';
import { useMemo } from 'react';
import { useLiveQuery, useSystem } from '#/library/data/liveQueries';
import { useTracking } from '#/library/tracking/useTracking';
import { saveOrganizationPreferences } from '#/library/user/saveOrganizationPreferences';
import {
  createBuildWalletIncludeCreditsQuery,
  parseStoredIncludeCredits,
  resolveIncludeCredits,
} from './walletCredits';

/** Whether wallets count what patients leave with the clinic when it comes in, not when it is used. */
export const useWalletIncludeCredits = (organizationId: string): boolean | undefined => {
  const build = useMemo(() => createBuildWalletIncludeCreditsQuery(organizationId), [organizationId]);
  const { data, isLoading } = useLiveQuery(build, 'wallets:include-credits');
  if (isLoading) return undefined;
  const row = data?.[0];
  return resolveIncludeCredits(parseStoredIncludeCredits(row?.wallet_include_credits), row?.created_at ?? null);
};

/** Changes it for all members of the clinic, and with it all totals, those of the past too. */
export const useUpdateWalletIncludeCredits = (organizationId: string) => {
  const { db } = useSystem();
  const { trackEvent } = useTracking();
  return useMutation({
    mutationFn: (isIncluded: boolean) =>
      saveOrganizationPreferences(db, organizationId, { wallet_include_credits: Number(isIncluded) }),
    onSuccess: (_, isIncluded) => trackEvent('settings:changed_wallet_deposits_in_totals', { enabled: isIncluded }),
    // It is written to this device: that needs no network.
    networkMode: 'always',
  });
};
