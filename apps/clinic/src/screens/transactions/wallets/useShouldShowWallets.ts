import type { Ability } from '@quorvelane/domain/permissions';
import { useReadsAllMoney } from '#/records/money/useReadsAllMoney';

/** What lies in wallets beside income and expenses. */
const MOVED: readonly Ability[] = [
  { on: 'wallet_balancing', action: 'read' },
  { on: 'wallet_transfers', action: 'read' },
];

/** Whether the viewer may know what lies in the wallets: whoever may not see a part of it would see a wrong sum. */
export const useShouldShowWallets = (): boolean => useReadsAllMoney(MOVED);
