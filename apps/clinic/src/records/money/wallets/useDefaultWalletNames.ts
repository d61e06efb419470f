/*
 * Runs a live query for the organization's default wallet names and turns its rows into a lookup
 * by currency.
 */
import { useMemo } from 'react';
import { useLiveQuery } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import { createBuildDefaultWalletNamesQuery, defaultWalletNamesOf } from './defaultWalletNames';

/** The clinic's names for the default wallets, by currency. */
export const useDefaultWalletNames = () => {
  const { organizationId } = useOrganization();
  const build = useMemo(() => createBuildDefaultWalletNamesQuery(organizationId), [organizationId]);
  const { data } = useLiveQuery(build, 'wallets:default-names');
  // Memoized on the rows, because `useWalletLabel` rebuilds its labels whenever this object
  // changes.
  return useMemo(() => defaultWalletNamesOf(data ?? []), [data]);
};
