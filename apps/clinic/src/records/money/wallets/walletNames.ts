/** Trims a name and collapses its spaces. Names are stored like this. */
export const cleanWalletName = (name: string): string => name.trim().replace(/\s+/g, ' ');

/** Normalizes a name for comparison. */
const normalizeWalletName = (name: string): string => cleanWalletName(name).toLocaleLowerCase();

/** The kind of wallet that already has the name. */
export type WalletNameClash = 'wallet' | 'archived_wallet' | 'default_wallet';

type Named = { id: string; name: string | null; currency: string | null; archived_at: string | null };
type Asked = {
  name: string;
  currency: string | null | undefined;
  /** The clinic's custom wallets, in the order of its lists. */
  wallets: readonly Named[];
  /** The clinic's name for the currency's default wallet. */
  defaultWalletName?: string | null;
  /** The wallet that is being named. */
  excludeWalletId?: string | null;
  /** Whether the wallet being named is the currency's default wallet. */
  isDefault?: boolean;
};

export const findWalletNameClash = ({
  name,
  currency,
  wallets,
  defaultWalletName,
  excludeWalletId,
  isDefault = false,
}: Asked): WalletNameClash | null => {
  const wanted = normalizeWalletName(name);
  if (!wanted || !currency) return null;
  const isWanted = (other: string | null | undefined) => normalizeWalletName(other ?? '') === wanted;
  const other = wallets.find(
    (wallet) => wallet.id !== excludeWalletId && wallet.currency === currency && isWanted(wallet.name),
  );
  if (other) return other.archived_at ? 'archived_wallet' : 'wallet';
  return !isDefault && isWanted(defaultWalletName) ? 'default_wallet' : null;
};

const CLASHES: Readonly<Record<WalletNameClash, string>> = {
  wallet: 'لهذه العملة محفظة أخرى بهذا الاسم.',
  archived_wallet: 'لهذه العملة محفظة مؤرشفة بهذا الاسم.',
  default_wallet: 'المحفظة الافتراضية لهذه العملة تحمل هذا الاسم.',
};
const clashErrors = (advice: string) =>
  Object.fromEntries(Object.entries(CLASHES).map(([clash, text]) => [clash, `${text} ${advice}`])) as typeof CLASHES;

export const WALLET_NAME_CLASH_CREATE_ERRORS = clashErrors('اختر عملة أخرى أو اسمًا آخر.');
/** For forms in which the currency can't be changed. */
export const WALLET_NAME_CLASH_RENAME_ERRORS = clashErrors('اختر اسمًا آخر.');

export const isSyrianLocale = (locale: string): boolean => /^ar[-_]SY(-|$)/i.test(locale);

/** An example of a wallet's name; Sham Cash exists in Syria only. */
export const walletNameExample = (locale: string): string =>
  isSyrianLocale(locale) ? 'مثال: شام كاش، صندوق الاستقبال' : 'مثال: حساب البنك، صندوق الاستقبال';
