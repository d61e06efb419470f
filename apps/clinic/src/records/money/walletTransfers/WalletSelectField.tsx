/*
 * Binds a select for one wallet to the form field `name`, with wallet keys as values and labels as
 * text. The validator compares the chosen key with the options of the current render, so a key
 * that has left the list fails just like an empty one.
 */
import type { Ref } from 'react';
import { SelectField } from '#/components/forms/fieldKit/choiceFields';
import type { FieldName } from '#/components/forms/fieldKit/fieldName';
import { useFieldErrors } from '#/components/forms/fieldKit/useFieldErrors';
import { renderWallet, WalletLabel } from '#/components/money/WalletLabel';
import type { TransferValues } from './transferSides';
import type { WalletTransferOption } from './walletTransferOptions';

type Props = {
  /**
   * Reaches the select through the remaining props, together with the label and test id.
   */
  ref?: Ref<{ focus: () => void }>;
  name: FieldName<TransferValues>;
  label: string;
  testID?: string;
  options: readonly WalletTransferOption[];
  /**
   * Changes just the loading state; options that are already there are passed on meanwhile.
   */
  isLoading: boolean;
};

/** One of the wallets of a transfer. */
export function WalletSelectField({ name, options, isLoading, ...field }: Props) {
  const hasError = name in useFieldErrors();
  return (
    <SelectField<TransferValues>
      {...field}
      name={name}
      items={options.map(({ key, label }) => ({ key, textValue: label }))}
      loadingState={isLoading ? 'loading' : 'idle'}
      placeholder="اختر المحفظة"
      searchable="never"
      clearable={false}
      isValidatable={hasError}
      validate={(chosen: string) => (options.some(({ key }) => key === chosen) ? undefined : 'اختر المحفظة')}
      renderChosen={({ textValue = '' }) => <WalletLabel label={textValue} className="text-base" />}
    >
      {renderWallet}
    </SelectField>
  );
}
