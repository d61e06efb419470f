/*
 * Shows a form with a single name field and saves the name through saveWalletName, which takes
 * custom and default wallets alike. A missing `walletId` marks the default wallet, and this
 * decides the hint below the field, whether the name may be empty, and which permission the footer
 * asks for. On submit, the name is cleaned, compared with the one the form opened with, and
 * written only if it differs.
 */
import { useMemo, useRef } from 'react';
import type { TextInput } from 'react-native';
import { AddFooter } from '#/components/forms/fieldKit/AddFooter';
import { FormLayer } from '#/components/forms/fieldKit/FormLayer';
import { useSaveRecord } from '#/components/forms/fieldKit/useSaveRecord';
import type { FocusRef } from '#/components/layers/Modal.types';
import { ResponsiveLayerScrollView } from '#/components/layers/ResponsiveLayer';
import { Text } from '#/components/Text';
import { useSystem } from '#/library/data/liveQueries';
import { useTracking } from '#/library/tracking/useTracking';
import { useOrganization } from '#/library/user/organizationContext';
import { useWalletLabel } from './useWalletLabel';
import { WalletNameField } from './WalletNameField';
import { cleanWalletName, WALLET_NAME_CLASH_RENAME_ERRORS } from './walletNames';
import { type NamedWallet, saveWalletName } from './walletWrites';

/**
 * `isOpen` and `finalFocusRef` go on to FormLayer untouched; `onClose` is taken out because saving
 * needs it too.
 */
type Props = {
  wallet: NamedWallet;
  isOpen: boolean;
  onClose: () => void;
  finalFocusRef?: FocusRef;
};

/** The form that renames a wallet, including a currency's default wallet. */
export function RenameWalletLayer({ wallet, onClose, ...layer }: Props) {
  const { walletId, currency, name } = wallet;
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  const { trackEvent } = useTracking();
  const { unnamedDefaultWalletLabel } = useWalletLabel();
  // Undefined for a wallet with an id. WalletNameField takes a defined label to mean that the name
  // is optional, so passing one for a custom wallet would let its name be emptied.
  const unnamedLabel = walletId ? undefined : unnamedDefaultWalletLabel(currency);
  const save = useSaveRecord<{ name: string | null }, { name: string | null }>({
    save: async (values, opened) => {
      const typed = cleanWalletName(values.name ?? '');
      // Compared after cleaning, with null counted as an empty name. A default wallet that never
      // had a name and is left empty therefore causes neither a write nor a tracking event.
      if (typed === (opened.name ?? '')) return values;
      await saveWalletName(db, { organizationId, wallet, name: typed });
      // Reached only once the write has succeeded; a rejected write leaves through useSaveRecord
      // instead.
      trackEvent('wallet:renamed', { isDefault: !walletId });
      return values;
    },
    onClose,
    failures: {
      notStored: 'تعذّرت إعادة تسمية المحفظة',
      incomplete: 'تعذّرت إعادة تسمية المحفظة',
    },
  });
  // Shared by the field and the layer, which receives it as the element to focus first.
  const nameField = useRef<TextInput>(null);
  return (
    <FormLayer
      {...layer}
      title="إعادة تسمية المحفظة"
      onClose={onClose}
      isBottomAnchorAllowed={false}
      useScrollView={false}
      initialFocusRef={nameField}
      testID="rename-wallet"
      wrapperProps={{
        initialValues: useMemo(() => ({ name: name ?? '' }), [name]),
        // A colleague's change must not replace what is being typed.
        initialValuesEqual: () => true,
        onSubmit: save,
      }}
    >
      <ResponsiveLayerScrollView contentContainerClassName="p-4 pt-1">
        <WalletNameField
          ref={nameField}
          currency={currency}
          walletId={walletId}
          clashErrors={WALLET_NAME_CLASH_RENAME_ERRORS}
          unnamedLabel={unnamedLabel}
        />
        {unnamedLabel && (
          <Text className="text-sm text-typography-500">
            {`تُسجَّل في هذه المحفظة كل معاملة بعملتها لم تُختر لها محفظة أخرى. إن تُرك اسمها فارغًا عاد إلى «${unnamedLabel}».`}
          </Text>
        )}
      </ResponsiveLayerScrollView>
      <AddFooter
        isEditMode
        ability={{ on: 'wallets', action: walletId ? 'edit' : 'name_default' }}
        testID="save-wallet-name"
      />
    </FormLayer>
  );
}
