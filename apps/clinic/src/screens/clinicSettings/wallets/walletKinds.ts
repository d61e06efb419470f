import type { Enum } from '@quorvelane/domain/enums';
import Landmark from 'lucide-react-native/icons/landmark';
import Smartphone from 'lucide-react-native/icons/smartphone';
import Vault from 'lucide-react-native/icons/vault';
import Wallet from 'lucide-react-native/icons/wallet';
import type { IconComponent } from '../../../components/Icon';

type Kind = { key: Enum<'wallet_kind'>; textValue: string; icon: IconComponent };

export const WALLET_ICON = Wallet;
const OTHER: Kind = { key: 'other', textValue: 'أخرى', icon: WALLET_ICON };

export const WALLET_KINDS: readonly Kind[] = [
  { key: 'bank_account', textValue: 'حساب بنكي', icon: Landmark },
  { key: 'cash_box', textValue: 'صندوق نقدي', icon: Vault },
  { key: 'digital', textValue: 'محفظة إلكترونية', icon: Smartphone },
  OTHER,
];

/** A newer version may know more of them. */
export const walletKindOf = (kind: string | null): Kind => WALLET_KINDS.find(({ key }) => key === kind) ?? OTHER;
