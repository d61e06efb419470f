import { isLegacySyrianPound, isZeroAtDisplayPrecision } from '@quorvelane/domain/currencies';
import { isSypResidualEmpty } from '@quorvelane/domain/syrianPounds';
import { parseWalletKey, walletKeyOf } from '#/records/money/wallets/walletKeys';

export type WalletCard = {
  /** As `walletKeyOf` names the wallet. */
  key: string;
  /** Null for a currency's default wallet. */
  walletId: string | null;
  currency: string;
  total: number;
  title: string;
  /** Rows that a newer version wrote, and this one can't count. */
  unknownKindCount: number;
  /** Rows that are missing in the total, since their amount in the wallet's currency is not known. */
  missingAmountCount: number;
};

type WalletKey = { wallet_id: string | null; currency: string };
type WalletTotalRow = WalletKey & { total: number; missing_count: number };
type UnknownKindRow = WalletKey & { unknown_count: number };
type CustomWallet = { id: string; name: string | null; currency: string | null; archived_at: string | null };

type Given = {
  totalRows: readonly WalletTotalRow[];
  unknownKindRows: readonly UnknownKindRow[];
  /** The wallets that the clinic created, in the order of its lists. */
  customWallets: readonly CustomWallet[];
  currencyCardRank: (currency: string) => number;
  defaultTitle: (currency: string) => string;
  customTitle: (wallet: { name: string; currency: string }) => string;
};

type Sum = Pick<WalletCard, 'currency' | 'total' | 'unknownKindCount' | 'missingAmountCount'>;

/** The name of a wallet that was deleted, or has not been synced yet. */
const UNKNOWN_WALLET_NAME = 'محفظة';
const LAST = Number.MAX_SAFE_INTEGER;

const numberOf = (value: unknown) => Number(value) || 0;

const sumsOf = ({
  totalRows,
  unknownKindRows,
  customWallets,
}: Pick<Given, 'totalRows' | 'unknownKindRows' | 'customWallets'>) => {
  const sums = new Map<string, Sum>();
  const currencies = new Map(customWallets.map(({ id, currency }) => [id, currency]));
  const sumOf = ({ wallet_id, currency }: WalletKey) => {
    // A wallet holds one currency. Money in another counts for that one's default wallet, to which the server moves it.
    const isMisplaced = (currencies.get(wallet_id ?? '') ?? currency) !== currency;
    const key = walletKeyOf(isMisplaced ? null : wallet_id, currency);
    const sum = sums.get(key) ?? { currency, total: 0, unknownKindCount: 0, missingAmountCount: 0 };
    sums.set(key, sum);
    return sum;
  };
  for (const row of totalRows) {
    const sum = sumOf(row);
    sum.total += numberOf(row.total);
    sum.missingAmountCount += numberOf(row.missing_count);
  }
  for (const row of unknownKindRows) sumOf(row).unknownKindCount += numberOf(row.unknown_count);
  return sums;
};

const isFlagged = ({ unknownKindCount, missingAmountCount }: Sum) => unknownKindCount > 0 || missingAmountCount > 0;

/** One card for each wallet: by currency, first its default wallet, then those that the clinic created. */
export const buildWalletCards = ({
  customWallets,
  currencyCardRank,
  defaultTitle,
  customTitle,
  ...rows
}: Given): WalletCard[] => {
  const sums = sumsOf({ ...rows, customWallets });
  const cards: (WalletCard & { place: number })[] = [];
  customWallets.forEach(({ id, name, currency: given, archived_at }, index) => {
    const currency = given ?? '';
    const sum = sums.get(id) ?? { currency, total: 0, unknownKindCount: 0, missingAmountCount: 0 };
    sums.delete(id);
    if (archived_at && isZeroAtDisplayPrecision(sum.total) && !isFlagged(sum)) return;
    const title = customTitle({ name: name ?? '', currency });
    cards.push({ ...sum, key: id, walletId: id, currency, title, place: index + 1 });
  });
  for (const [key, sum] of sums) {
    const { currency, total } = sum;
    const wallet = parseWalletKey(key);
    if (wallet.kind === 'custom') {
      const title = customTitle({ name: UNKNOWN_WALLET_NAME, currency });
      cards.push({ ...sum, key, walletId: wallet.walletId, title, place: LAST });
    } else if (!isLegacySyrianPound(currency) || !isSypResidualEmpty(total) || isFlagged(sum)) {
      cards.push({ ...sum, key, walletId: null, title: defaultTitle(currency), place: 0 });
    }
  }
  return cards
    .sort(
      (one, other) =>
        currencyCardRank(one.currency) - currencyCardRank(other.currency) ||
        one.currency.localeCompare(other.currency) ||
        one.place - other.place,
    )
    .map(({ place: _, ...card }) => card);
};
