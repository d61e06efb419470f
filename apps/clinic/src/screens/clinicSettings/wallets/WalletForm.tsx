/*
 * Lays out the fields of a wallet, which are name, kind and currency, above a footer with the save
 * button. The component holds no values itself: the fields read and write the form around it, so
 * it has to be rendered inside a FormLayer. Whether a wallet is being edited decides the choice of
 * currencies, the lock on that field and the permission needed to save.
 */
import type { Ref } from 'react';
import { type TextInput, View } from 'react-native';
import { AddFooter } from '#/components/forms/fieldKit/AddFooter';
import { SelectField } from '#/components/forms/fieldKit/choiceFields';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { required } from '#/components/forms/validators';
import { Icon, type IconComponent } from '#/components/Icon';
import { ResponsiveLayerScrollView } from '#/components/layers/ResponsiveLayer';
import { buildCurrencySelectItems, useCurrencyOptionsFor } from '#/components/money/currencyOptions';
import type { RenderItem } from '#/components/pickers/OptionRow';
import { useViewCurrencies } from '#/records/money/rates/convertedTotals/viewCurrencies';
import type { CustomWallet } from '#/records/money/wallets/useCustomWallets';
import { WalletNameField } from '#/records/money/wallets/WalletNameField';
import { WALLET_NAME_CLASH_CREATE_ERRORS } from '#/records/money/wallets/walletNames';
import type { WalletValues } from '#/records/money/wallets/walletWrites';
import { WALLET_KINDS } from './walletKinds';

/**
 * Puts the kind's icon before the usual row. defaultRender is separated from the rest of the
 * state, because it is called with that rest as its argument.
 */
const renderKind: RenderItem = (item, { defaultRender, ...state }) => (
  <>
    <Icon as={item.icon as IconComponent} className="size-5 text-typography-600" />
    {defaultRender(item, state)}
  </>
);

type Props = {
  /**
   * Passed on to the name field, so that the layer can focus it on opening.
   */
  initialFocusRef: Ref<TextInput>;
  /** Null to add a wallet. */
  editing: CustomWallet | null;
};

export function WalletForm({ initialFocusRef, editing }: Props) {
  const offered = useViewCurrencies();
  // Follows the currency chosen at the moment, not the saved one. The name field needs it because
  // a name is taken per currency, so choosing another currency can resolve a clash.
  const currency = useFormValue<string>('currency');
  // While editing, the wallet's own currency is the only option, so the locked field can show it
  // even if the clinic's view currencies no longer include it. A wallet in USD gets just USD, and
  // a new wallet gets everything that is offered.
  const currencies = useCurrencyOptionsFor(editing?.currency ? [editing.currency] : offered);
  return (
    <>
      <ResponsiveLayerScrollView contentContainerClassName="p-4 pt-1">
        <WalletNameField
          ref={initialFocusRef}
          currency={currency}
          walletId={editing?.id}
          clashErrors={WALLET_NAME_CLASH_CREATE_ERRORS}
        />
        <View className="flex-row gap-3">
          <View className="flex-1">
            <SelectField<WalletValues>
              name="kind"
              label="النوع"
              items={WALLET_KINDS}
              searchable="never"
              clearable={false}
              validate={required}
              testID="wallet-kind"
            >
              {renderKind}
            </SelectField>
          </View>
          <View className="flex-1">
            <SelectField<WalletValues>
              name="currency"
              label="العملة"
              items={buildCurrencySelectItems(currencies, false)}
              searchable="never"
              clearable={false}
              // Fixed once the wallet exists, since its money is in this currency.
              readOnly={editing !== null}
              validate={(chosen: string | null) => (chosen ? undefined : 'اختر العملة')}
              testID="wallet-currency"
            />
          </View>
        </View>
      </ResponsiveLayerScrollView>
      <AddFooter
        isEditMode={editing !== null}
        ability={{ on: 'wallets', action: editing ? 'edit' : 'add' }}
        testID="save-wallet"
      />
    </>
  );
}
