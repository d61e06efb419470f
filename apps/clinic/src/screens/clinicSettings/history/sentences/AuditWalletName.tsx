import { useCustomWallets } from '#/records/money/wallets/useCustomWallets';
import { useWalletLabel } from '#/records/money/wallets/useWalletLabel';
import { COPY } from './copy';
import { Name } from './Name';

type Props = {
  walletId: string | null;
  /** Of the wallet that a currency has by itself. */
  currency: string | null;
  /** What entries call the records that they name: for a wallet that is gone since. */
  names?: Readonly<Record<string, string>>;
  /** By its first name, whatever the clinic calls it now. */
  unnamed?: boolean;
};

/** A wallet as the clinic calls it today. */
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
