import { useMemo } from 'react';
import { useLiveQuery } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import { createBuildWalletsQuery } from './createBuildWalletsQuery';

/** The wallets that the clinic made, archived ones included. */
export const useCustomWallets = () => {
  const { organizationId } = useOrganization();
  const build = useMemo(() => createBuildWalletsQuery(organizationId), [organizationId]);
  const { data, isLoading } = useLiveQuery(build, 'wallets:list');
  const wallets = useMemo(
    () => (data ?? []).map((wallet) => ({ ...wallet, sort_order: Number(wallet.sort_order) || 0 })),
    [data],
  );
  return { wallets, isLoading };
};

export type CustomWallet = ReturnType<typeof useCustomWallets>['wallets'][number];
