/*
 * Turns currencies and wallets into the flat rows of a grouped picker, and finds the wallet that
 * fits a currency. `buildWalletSelectItems` writes the rows and `selectedWalletItem` searches them
 * again, while `reconcileWalletKey` needs only the wallets themselves. Both lookups fall back to
 * the currency's default wallet, so their keys agree only if both work with the same
 * `defaultWalletKey`.
 */
import { type ComboboxItem, isGroupHeader } from '../pickers/comboboxItem';
import { type CurrencyOption, NO_CURRENCY_KEY, NO_CURRENCY_LABEL, NO_CURRENCY_NARROW_LABEL } from './currencyOptions';

type SelectableWallet = { id: string; name: string; currency: string; archived: boolean };
export type WalletContext = {
  wallets: readonly SelectableWallet[];
  /** The chosen wallet's id, or the key of a currency's default wallet. */
  walletKey: string | null;
  /**
   * Its keys must differ from the wallets' ids, since both are compared with the same `walletKey`.
   */
  defaultWalletKey: (currency: string) => string;
  /**
   * Names by currency; a currency without an entry gets `DEFAULT_WALLET_LABEL`.
   */
  defaultWalletNames?: Readonly<Partial<Record<string, string>>>;
};

/** One wallet in the list of a wallet picker. */
export type WalletSelectItem = ComboboxItem & {
  key: string;
  textValue: string;
  narrowLabel: string;
  /**
   * Empty for the row without a currency, which `selectedWalletItem` therefore doesn't return.
   */
  currency: string;
  isDefault: boolean;
};

export const DEFAULT_WALLET_LABEL = 'المحفظة الافتراضية';
export const ARCHIVED_WALLET_SUFFIX = ' · مؤرشفة';

/**
 * Takes whatever isn't a header for a wallet, so it fits only lists built by
 * `buildWalletSelectItems`.
 */
export const isWalletChoice = (item: ComboboxItem | null | undefined): item is WalletSelectItem =>
  item != null && !isGroupHeader(item);

/** The wallets of each currency under its name: the default one first, then the clinic's own. */
export const buildWalletSelectItems = (
  options: readonly CurrencyOption[],
  { wallets, walletKey, defaultWalletKey, defaultWalletNames }: WalletContext,
  clearable: boolean,
): ComboboxItem[] => {
  const none: WalletSelectItem = {
    key: NO_CURRENCY_KEY,
    textValue: NO_CURRENCY_LABEL,
    narrowLabel: NO_CURRENCY_NARROW_LABEL,
    currency: '',
    isDefault: false,
  };
  const ofCurrency = ({ value: currency, label, narrowLabel: short }: CurrencyOption): ComboboxItem[] => {
    const name = defaultWalletNames?.[currency];
    // Without a name of its own, the default wallet is narrowed to the currency alone, as "دولار"
    // instead of "المحفظة الافتراضية (دولار)".
    const standard: WalletSelectItem = {
      key: defaultWalletKey(currency),
      textValue: `${name ?? DEFAULT_WALLET_LABEL} (${short})`,
      narrowLabel: name ? `${name} (${short})` : short,
      currency,
      isDefault: true,
    };
    const own = wallets
      // An archived wallet is shown only where it is already chosen.
      .filter((wallet) => wallet.currency === currency && (!wallet.archived || wallet.id === walletKey))
      .map((wallet): WalletSelectItem => {
        const text = `${wallet.name} (${short})`;
        return {
          key: wallet.id,
          textValue: wallet.archived ? text + ARCHIVED_WALLET_SUFFIX : text,
          narrowLabel: text,
          currency,
          isDefault: false,
        };
      });
    return [{ type: 'group_header', key: `header:${currency}`, textValue: label }, standard, ...own];
  };
  return [...(clearable ? [none] : []), ...options.flatMap(ofCurrency)];
};

export const selectedWalletItem = (
  items: readonly ComboboxItem[],
  walletKey: string | null,
  currency: string | null | undefined,
): WalletSelectItem | undefined => {
  if (!currency) return undefined;
  const choices = items.filter(isWalletChoice).filter((item) => item.currency === currency);
  // Searches within the currency only: a dollar wallet's key with "EUR" gives the default euro
  // wallet. The result is undefined if the currency has no rows.
  return choices.find((item) => item.key === walletKey) ?? choices.find((item) => item.isDefault);
};

/** The chosen wallet if it has the given currency, or else the currency's default one. */
export const reconcileWalletKey = (
  { wallets, walletKey, defaultWalletKey }: Omit<WalletContext, 'defaultWalletNames'>,
  currency: string | null | undefined,
): string | undefined => {
  if (!currency) return undefined;
  // The key of a default wallet matches no id here. The fallback then returns the same key again
  // while the currency stays the same.
  const fits = wallets.some((wallet) => wallet.id === walletKey && wallet.currency === currency);
  return walletKey && fits ? walletKey : defaultWalletKey(currency);
};
