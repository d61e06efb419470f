/*
 * Picks the form for the action chosen in a wallet's menu and passes it what it needs from the
 * card. WalletsCards loads it lazily through its default export and decides by `isOpen` and
 * `onClose` when the form shows.
 */
import { useOrganization } from '#/library/user/organizationContext';
import { BalanceWalletLayer } from '#/records/money/walletCorrections/BalanceWalletLayer';
import { RenameWalletLayer } from '#/records/money/wallets/RenameWalletLayer';
import { WalletTransferLayer } from '#/records/money/walletTransfers/WalletTransferLayer';
import type { WalletCard } from './buildWalletCards';

export type WalletAction = 'balance' | 'rename' | 'transfer';

type Props = {
  action: WalletAction;
  card: WalletCard;
  /** What the clinic calls the wallet, if it has a name for it. */
  name: string | null;
  /**
   * Travels with `onClose` in `layer`, untouched, to whichever form is chosen.
   */
  isOpen: boolean;
  onClose: () => void;
};

/** The layer that a wallet's menu opens. */
export default function WalletLayers({ action, card, name, ...layer }: Props) {
  const { organizationId } = useOrganization();
  const { walletId, currency, title, total, unknownKindCount, missingAmountCount } = card;
  // A wallet is named by both fields, since `walletId` is empty for a currency's default wallet.
  if (action === 'transfer') return <WalletTransferLayer from={{ walletId, currency }} {...layer} />;
  if (action === 'rename') return <RenameWalletLayer wallet={{ walletId, currency, name }} {...layer} />;
  // What remains is `balance`; a new action without a branch of its own would land here too. One
  // uncounted transaction of either sort is enough to mark the total as incomplete.
  return (
    <BalanceWalletLayer
      {...{ organizationId, walletId, currency }}
      walletLabel={title}
      currentTotal={total}
      isTotalIncomplete={unknownKindCount + missingAmountCount > 0}
      {...layer}
    />
  );
}
