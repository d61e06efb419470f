import { useMemo, useRef } from 'react';
import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
import {
  createBuildTransferLegsQuery,
  transferCounterpartsByLegId,
} from '#/records/money/walletTransfers/transferLegs';
import type { TransactionListRow } from '../list/TransactionListRow';
import type { TransferCounterpart } from './transactionListItems';

/** The missing rows of transfers of which a list has only one row. */
export const useTransferCounterparts = (
  rows: readonly TransactionListRow[],
): ReadonlyMap<string, TransferCounterpart> => {
  const single = new Set<string>();
  for (const { transfer_group_id: id } of rows) if (id && !single.delete(id)) single.add(id);
  const wanted = JSON.stringify([...single].sort());
  const build = useMemo(
    () => (wanted === '[]' ? skipToken : createBuildTransferLegsQuery(JSON.parse(wanted))),
    [wanted],
  );
  const { data } = useLiveQuery(build, 'ledger:transfer-legs');
  // The previous ones stay until the new ones are there, so that the names of wallets on screen don't flicker.
  const known = useRef(data);
  known.current = data ?? known.current;
  const legs = known.current;
  return useMemo(() => transferCounterpartsByLegId(legs ?? []), [legs]);
};
