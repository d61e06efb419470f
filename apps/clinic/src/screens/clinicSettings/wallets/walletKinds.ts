/*
 * Lists the wallet kinds with their labels and icons in the order shown to people, and finds one
 * by its key. A null or unknown key gives the "other" entry, so callers always get a label and an
 * icon.
 */
import type { Enum } from '@quorvelane/domain/enums';
import Landmark from 'lucide-react-native/icons/landmark';
import Smartphone from 'lucide-react-native/icons/smartphone';
import Vault from 'lucide-react-native/icons/vault';
import Wallet from 'lucide-react-native/icons/wallet';
import type { IconComponent } from '#/components/Icon';
import { WALLET_KIND_TEXTS } from './walletKindTexts';

type Kind = { key: Enum<'wallet_kind'>; textValue: string; icon: IconComponent };

export const WALLET_ICON = Wallet;
/**
 * Kept apart from the list so that the fallback returns the same object as a real match on
 * 'other'.
 */
const OTHER: Kind = { key: 'other', textValue: WALLET_KIND_TEXTS.other, icon: WALLET_ICON };

export const WALLET_KINDS: readonly Kind[] = [
  { key: 'bank_account', textValue: WALLET_KIND_TEXTS.bank_account, icon: Landmark },
  { key: 'cash_box', textValue: WALLET_KIND_TEXTS.cash_box, icon: Vault },
  { key: 'digital', textValue: WALLET_KIND_TEXTS.digital, icon: Smartphone },
  OTHER,
];

/** Falls back to "other" for kinds that only a newer version knows. */
export const walletKindOf = (kind: string | null): Kind => WALLET_KINDS.find(({ key }) => key === kind) ?? OTHER;
