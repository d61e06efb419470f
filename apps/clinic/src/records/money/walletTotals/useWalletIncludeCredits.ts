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

/** Whether wallets count patients' credit once it is deposited, rather than once it is used. */
export const useWalletIncludeCredits = (organizationId: string): boolean | undefined => {
  const build = useMemo(() => createBuildWalletIncludeCreditsQuery(organizationId), [organizationId]);
  const { data, isLoading } = useLiveQuery(build, 'wallets:include-credits');
  if (isLoading) return undefined;
  const row = data?.[0];
  return resolveIncludeCredits(parseStoredIncludeCredits(row?.wallet_include_credits), row?.created_at ?? null);
};

/** Changes the setting for the whole clinic, and with it all totals, also those of the past. */
export const useUpdateWalletIncludeCredits = (organizationId: string) => {
  const { db } = useSystem();
  const { trackEvent } = useTracking();
  return useMutation({
    mutationFn: (isIncluded: boolean) =>
      saveOrganizationPreferences(db, organizationId, { wallet_include_credits: Number(isIncluded) }),
    onSuccess: (_, isIncluded) => trackEvent('settings:changed_wallet_deposits_in_totals', { enabled: isIncluded }),
    // The setting is written to this device's database, which needs no network.
    networkMode: 'always',
  });
};
