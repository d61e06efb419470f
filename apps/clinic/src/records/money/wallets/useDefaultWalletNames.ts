import { useMemo } from 'react';
import { useLiveQuery } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import { createBuildDefaultWalletNamesQuery, defaultWalletNamesOf } from './defaultWalletNames';

/** What the clinic calls the wallet that a currency has by itself, by currency. */
export const useDefaultWalletNames = () => {
  const { organizationId } = useOrganization();
  const build = useMemo(() => createBuildDefaultWalletNamesQuery(organizationId), [organizationId]);
  const { data } = useLiveQuery(build, 'wallets:default-names');
  return useMemo(() => defaultWalletNamesOf(data ?? []), [data]);
};
