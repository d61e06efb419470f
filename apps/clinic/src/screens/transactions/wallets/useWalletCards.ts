import { useMemo } from 'react';
import { useLiveQuery } from '../../../library/data/liveQueries';
import { useOrganization } from '../../../library/user/organizationContext';
import { useCurrencyCardRank } from '../../../records/money/rates/convertedTotals/viewCurrencies';
import { useCustomWallets } from '../../../records/money/wallets/useCustomWallets';
import { useWalletLabel } from '../../../records/money/wallets/useWalletLabel';
import {
  createBuildUnknownKindCountsQuery,
  createBuildWalletTotalsByWalletQuery,
} from '../../../records/money/walletTotals/walletTotalsQueries';
import type { PlainDate } from '../../../utils/plainDates';
import { buildWalletCards } from './buildWalletCards';

type Asked = {
  /** The last day that counts; null for all time. */
  asOf: PlainDate | null;
  includeCredits: boolean;
};

/** The clinic's wallets with what lies in them; undefined until that is known. */
export const useWalletCards = ({ asOf, includeCredits }: Asked) => {
  const { organizationId } = useOrganization();
  const day = asOf?.toString();
  const builds = useMemo(
    () => ({
      totals: createBuildWalletTotalsByWalletQuery(organizationId, day, { includeCredits }),
      unknownKinds: createBuildUnknownKindCountsQuery(organizationId, day),
    }),
    [organizationId, day, includeCredits],
  );
  const totals = useLiveQuery(builds.totals, 'wallets:totals', { isPatient: true });
  const unknownKinds = useLiveQuery(builds.unknownKinds, 'wallets:unknown-kinds', { isPatient: true });
  const { wallets: customWallets, isLoading } = useCustomWallets();
  const currencyCardRank = useCurrencyCardRank();
  const { defaultWalletLabel, customWalletLabel } = useWalletLabel();

  const cards = useMemo(() => {
    if (!totals.data || !unknownKinds.data || isLoading) return undefined;
    return buildWalletCards({
      totalRows: totals.data,
      unknownKindRows: unknownKinds.data,
      customWallets,
      currencyCardRank,
      defaultTitle: defaultWalletLabel,
      customTitle: customWalletLabel,
    });
  }, [
    totals.data,
    unknownKinds.data,
    isLoading,
    customWallets,
    currencyCardRank,
    defaultWalletLabel,
    customWalletLabel,
  ]);
  return { cards, refresh: totals.refresh };
};
