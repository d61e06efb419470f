import type { Ref } from 'react';
import type { TextInput } from 'react-native';
import { TextField } from '#/components/forms/fieldKit/textFields';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useCustomWallets } from './useCustomWallets';
import { useDefaultWalletNames } from './useDefaultWalletNames';
import { findWalletNameClash, type WalletNameClash, walletNameExample } from './walletNames';

const NAME_REQUIRED = 'أدخل اسم المحفظة';

type Props = {
  ref: Ref<TextInput>;
  currency: string | null | undefined;
  /** Undefined for a new wallet. */
  walletId?: string | null;
  clashErrors: Readonly<Record<WalletNameClash, string>>;
  /** The label of a currency's default wallet without a name. */
  unnamedLabel?: string;
};

/** The name of a wallet. It must be unique among the wallets of its currency. */
export function WalletNameField({ ref, currency, walletId, clashErrors, unnamedLabel }: Props) {
  const { wallets } = useCustomWallets();
  const defaultWalletNames = useDefaultWalletNames();
  const { locale } = useLocale();
  const isDefault = unnamedLabel !== undefined;
  const clashOf = (name: string | null | undefined) => {
    const clash = findWalletNameClash({
      name: name ?? '',
      currency,
      wallets,
      defaultWalletName: currency ? defaultWalletNames[currency] : undefined,
      excludeWalletId: walletId,
      isDefault,
    });
    return clash ? clashErrors[clash] : undefined;
  };
  // Shows the error while the user is typing; `validate` shows it only on blur.
  const clash = clashOf(useFormValue<string>('name'));
  return (
    <TextField<{ name?: string | null }>
      ref={ref}
      name="name"
      label="اسم المحفظة"
      isOptional={isDefault}
      placeholder={unnamedLabel ?? walletNameExample(locale)}
      validate={(name: string | null) => (isDefault || name?.trim() ? clashOf(name) : NAME_REQUIRED)}
      helperText={clash ? <Text className="text-error-600 text-xs">{clash}</Text> : undefined}
      returnKeyType="done"
      testID="wallet-name"
    />
  );
}
