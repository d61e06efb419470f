/*
 * Opens the wallet form in a layer and writes the result to the local database. The starting
 * values come from the wallet being edited, or from defaults for a new one. On submit,
 * useSaveRecord runs the save function, which either updates the changed fields or adds a wallet
 * with its organization and creator. Tracking events are sent after the write, so a write that
 * throws is not tracked.
 */
import { useMemo, useRef } from 'react';
import type { TextInput } from 'react-native';
import { changesSince } from '#/components/forms/changesSince';
import { FormLayer } from '#/components/forms/fieldKit/FormLayer';
import { useSaveRecord } from '#/components/forms/fieldKit/useSaveRecord';
import { useSystem } from '#/library/data/liveQueries';
import { useTracking } from '#/library/tracking/useTracking';
import { useOrganization } from '#/library/user/organizationContext';
import { getCurrentMemberId } from '#/library/user/queries';
import { useUser } from '#/library/user/userContext';
import { useViewCurrencies } from '#/records/money/rates/convertedTotals/viewCurrencies';
import type { CustomWallet } from '#/records/money/wallets/useCustomWallets';
import { cleanWalletName } from '#/records/money/wallets/walletNames';
import { addWallet, updateWallet, type WalletValues } from '#/records/money/wallets/walletWrites';
import { WalletForm } from './WalletForm';

const FAILED = 'تعذّر حفظ المحفظة';

type Props = {
  /** Null to add a wallet. */
  editing: CustomWallet | null;
  isOpen: boolean;
  onClose: () => void;
};

/** The form that adds a wallet, or edits the name and kind of one. */
export function WalletFormLayer({ editing, isOpen, onClose }: Props) {
  const { db } = useSystem();
  const { userId } = useUser();
  const { organizationId } = useOrganization();
  const { trackEvent } = useTracking();
  // The first of the view currencies is preselected for a new wallet.
  const [firstCurrency = ''] = useViewCurrencies();
  const save = useSaveRecord<WalletValues, WalletValues>({
    save: async (values, opened) => {
      if (editing) {
        // Drops the currency from the changes, so that an update can't touch it even if the form's
        // value differed. The read-only field in WalletForm keeps the same rule for the user.
        const { currency: _, ...changes } = changesSince<WalletValues>(opened, values);
        await updateWallet(db, editing.id, changes);
        // Compares the cleaned name, so an edit that cleaning undoes is not tracked as a rename. A
        // change of kind alone sends no event either.
        if (cleanWalletName(values.name) !== opened.name) trackEvent('wallet:renamed', { isDefault: false });
      } else {
        // Looked up at the time of saving, because the wallet records the membership of its
        // creator in this organization, not the user id.
        const createdByMemberId = await getCurrentMemberId(db, { userId, organizationId });
        await addWallet(db, { ...values, organizationId, createdByMemberId });
        trackEvent('wallet:created', { currency: values.currency });
      }
      return values;
    },
    onClose,
    failures: { notStored: FAILED, incomplete: FAILED },
  });
  const nameField = useRef<TextInput>(null);
  return (
    <FormLayer
      title={editing ? 'تعديل المحفظة' : 'إضافة محفظة'}
      isOpen={isOpen}
      onClose={onClose}
      isBottomAnchorAllowed={false}
      useScrollView={false}
      initialFocusRef={nameField}
      testID="wallet-form"
      wrapperProps={{
        initialValues: useMemo(
          (): WalletValues => ({
            name: editing?.name ?? '',
            currency: editing?.currency ?? firstCurrency,
            kind: editing?.kind ?? 'bank_account',
          }),
          [editing, firstCurrency],
        ),
        // Treats any later initial values as equal to the first. The memo above gives a new object
        // when the wallet or the first currency changes, and without this such an update could
        // overwrite what the user has typed.
        initialValuesEqual: () => true,
        onSubmit: save,
      }}
    >
      <WalletForm initialFocusRef={nameField} editing={editing} />
    </FormLayer>
  );
}
