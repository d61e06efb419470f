/*
 * Runs a live query for the organization's wallets and returns them with a numeric `sort_order`,
 * next to the query's other result fields.
 */
import { useMemo } from 'react';
import { useLiveQuery } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import { createBuildWalletsQuery } from './createBuildWalletsQuery';

/** The wallets that the clinic made, archived ones included. */
export const useCustomWallets = () => {
  const { organizationId } = useOrganization();
  const build = useMemo(() => createBuildWalletsQuery(organizationId), [organizationId]);
  const { data, ...list } = useLiveQuery(build, 'wallets:list');
  // A missing or non-numeric `sort_order` becomes 0, and the list is empty as long as there is no
  // data.
  const wallets = useMemo(
    () => (data ?? []).map((wallet) => ({ ...wallet, sort_order: Number(wallet.sort_order) || 0 })),
    [data],
  );
  return { wallets, ...list };
};

export type CustomWallet = ReturnType<typeof useCustomWallets>['wallets'][number];
