import { useEffect } from 'react';
import { useSystem } from '#/library/data/liveQueries';
import { createLogger } from '#/library/logging/createLogger';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { forgetWalletTotals } from '#/records/money/walletTotals/knownWalletTotals';
import { useShouldShowWallets } from './useShouldShowWallets';

const logger = createLogger('Wallets');

/**
 * Renders nothing: deletes the remembered totals of the wallets as soon as the member may no longer see them, whatever
 * page is open.
 */
export default function WalletTotalsKeeper() {
  const { db } = useSystem();
  const { organizationId } = useNullableOrganization();
  const keptId = useShouldShowWallets() ? organizationId : null;
  useEffect(() => {
    forgetWalletTotals(db, keptId).catch((error) =>
      logger.error('The remembered totals of the wallets were not forgotten', error),
    );
  }, [db, keptId]);
  return null;
}
