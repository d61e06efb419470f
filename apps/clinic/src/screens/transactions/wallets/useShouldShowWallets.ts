import type { Ability } from '@quorvelane/domain/permissions';
import { useReadsAllMoney } from '#/records/money/useReadsAllMoney';

/** The money in wallets that is neither income nor expense. */
const MOVED: readonly Ability[] = [
  { on: 'wallet_balancing', action: 'read' },
  { on: 'wallet_transfers', action: 'read' },
];

/** Whether the viewer sees the wallets. Members who may not read a part of their money would see wrong amounts. */
export const useShouldShowWallets = (): boolean => useReadsAllMoney(MOVED);
