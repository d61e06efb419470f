import { useEffect, useMemo, useState } from 'react';
import { skipToken, useLiveQuery, useSystem } from '#/library/data/liveQueries';
import { createLogger } from '#/library/logging/createLogger';
import { useOrganization } from '#/library/user/organizationContext';
import { createBuildKnownWalletTotalsQuery, rememberWalletTotals, type WalletSums } from './knownWalletTotals';
import { createBuildUnknownKindCountsQuery, createBuildWalletTotalsByWalletQuery } from './walletTotalsQueries';

const logger = createLogger('Wallets');

/** The totals wait this long for the rest of the page: in a large clinic, adding them up would hold its queries up. */
const HEAD_START_MS = 500;

/** Whether the head start is over; there is none if the user already waits for the totals. */
const useHasStarted = (isWaitedFor: boolean) => {
  const [hasStarted, setHasStarted] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setHasStarted(true), isWaitedFor ? 0 : HEAD_START_MS);
    return () => clearTimeout(timer);
  }, [isWaitedFor]);
  return hasStarted;
};

type Asked = {
  /** The last day to count, such as "2026-12-25"; undefined for all time. */
  asOf: string | undefined;
  includeCredits: boolean;
};

/**
 * The total of each wallet; undefined until loaded. Returns the cached totals first, then the current ones. Updates are
 * throttled.
 */
export const useWalletTotals = ({ asOf, includeCredits }: Asked) => {
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  const builds = useMemo(
    () => ({
      known: createBuildKnownWalletTotalsQuery({ organizationId, includeCredits }),
      totals: createBuildWalletTotalsByWalletQuery(organizationId, asOf, { includeCredits }),
      unknownKinds: createBuildUnknownKindCountsQuery(organizationId, asOf),
    }),
    [organizationId, asOf, includeCredits],
  );
  const { data: known } = useLiveQuery(asOf ? skipToken : builds.known, 'wallets:known-totals');
  const stored = known?.[0]?.sums;

  const isDue = useHasStarted(asOf !== undefined || known?.length === 0);
  const totals = useLiveQuery(isDue ? builds.totals : skipToken, 'wallets:totals', { canWait: true });
  const unknownKinds = useLiveQuery(isDue ? builds.unknownKinds : skipToken, 'wallets:unknown-kinds', {
    canWait: true,
  });
  const fresh = useMemo(
    () => totals.data && unknownKinds.data && { totalRows: totals.data, unknownKindRows: unknownKinds.data },
    [totals.data, unknownKinds.data],
  );

  useEffect(() => {
    if (!fresh || asOf || !known || JSON.stringify(fresh) === stored) return;
    rememberWalletTotals(db, { organizationId, includeCredits }, fresh).catch((error) =>
      logger.warn('The totals of the wallets were not remembered', error),
    );
  }, [fresh, asOf, known, stored, db, organizationId, includeCredits]);

  const sums = useMemo(() => fresh ?? (stored ? (JSON.parse(stored) as WalletSums) : undefined), [fresh, stored]);
  return { sums, error: totals.error ?? unknownKinds.error, refresh: totals.refresh };
};
