import { useCustomWallets } from '#/records/money/wallets/useCustomWallets';
import { useWalletLabel } from '#/records/money/wallets/useWalletLabel';
import { COPY } from './copy';
import { Name } from './Name';

type Props = {
  walletId: string | null;
  /** For the default wallet of a currency, which has no id. */
  currency: string | null;
  /** Names by id, as the entry recorded them: for a wallet that was deleted since. */
  names?: Readonly<Record<string, string>>;
  /** Shows a default wallet by its original name, even if the clinic has renamed it. */
  unnamed?: boolean;
};

/** The current name of a wallet. */
export function AuditWalletName({ walletId, currency, names, unnamed = false }: Props) {
  const { wallets } = useCustomWallets();
  const { customWalletLabel, defaultWalletLabel, unnamedDefaultWalletLabel } = useWalletLabel();
  const labelOf = () => {
    if (walletId) {
      const wallet = wallets.find(({ id }) => id === walletId);
      return wallet ? customWalletLabel(wallet) : (names?.[walletId] ?? COPY.unknownWallet);
    }
    if (!currency) return COPY.unknownWallet;
    return (unnamed ? unnamedDefaultWalletLabel : defaultWalletLabel)(currency);
  };
  return <Name sensitive={false}>{labelOf()}</Name>;
}
