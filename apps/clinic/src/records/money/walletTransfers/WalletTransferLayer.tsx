/*
 * Opens the transfer form for a new transfer or for one being edited, and saves the result.
 * Starting values are built from the given wallet or the edited transfer, and the wallet options
 * are narrowed to possible sources before `TransferBody` gets them. On submit, the form values are
 * turned back into two sides by looking up the wallet keys in the same options. A group id then
 * decides between updating the recorded transfer and creating a new one.
 */
import type { Ability } from '@quorvelane/domain/permissions';
import { useRef } from 'react';
import { View } from 'react-native';
import { ButtonText } from '#/components/Button';
import { FormError, FormLayer } from '#/components/forms/fieldKit/FormLayer';
import { useSaveRecord } from '#/components/forms/fieldKit/useSaveRecord';
import { useSubmitProps } from '#/components/forms/fieldKit/useSubmitProps';
import { useAtOpening } from '#/components/layers/useAtOpening';
import type { OpenState } from '#/components/layers/useOpenState';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';
import { useRefusalText } from '#/components/permissions/useRefusalText';
import { useSystem } from '#/library/data/liveQueries';
import { useCan } from '#/library/permissions/useCan';
import { useTracking } from '#/library/tracking/useTracking';
import { useOrganization } from '#/library/user/organizationContext';
import { getCurrentMemberId } from '#/library/user/queries';
import { useNullableUser } from '#/library/user/userContext';
import { readAmount } from '#/utils/evaluateExpression';
import { UserFacingError } from '#/utils/UserFacingError';
import { useViewCurrencies } from '../rates/convertedTotals/viewCurrencies';
import { useCustomWallets } from '../wallets/useCustomWallets';
import { useWalletLabel } from '../wallets/useWalletLabel';
import { useCrossCurrencyWalletTransfersEnabled } from '../wallets/walletGates';
import { walletKeyOf, walletKindOfId } from '../wallets/walletKeys';
import { submitWalletTransfer } from './submitWalletTransfer';
import { TransferBody } from './TransferBody';
import type { TransferSides, TransferValues, WalletTransferEdit } from './transferSides';
import { updateWalletTransfer } from './updateWalletTransfer';
import { destinationsFor, type WalletOfTransfer, walletTransferOptions } from './walletTransferOptions';

/**
 * Editing needs this ability too: the submit button and the check in `save` use it for both cases.
 */
const ADD_TRANSFER: Ability = { on: 'wallet_transfers', action: 'add' };

type Props = Required<Pick<OpenState, 'isOpen' | 'onClose'>> & {
  /** The wallet to transfer from; not needed with `editing`. */
  from?: WalletOfTransfer;
  /**
   * Takes precedence over `from`: its own sending side becomes the source.
   */
  editing?: WalletTransferEdit | null;
};

/**
 * `toAmount` is filled just for an edited transfer between currencies. An edit of 100 USD to 90
 * EUR starts with 100 and 90, while 100 USD to 100 USD starts with 100 and null. A new transfer
 * gets the present time; an edited one keeps its date, even if that is null.
 */
const valuesOf = (
  from: WalletOfTransfer | undefined,
  editing: WalletTransferEdit | null | undefined,
): TransferValues => ({
  transferGroupId: editing?.transferGroupId ?? null,
  from: from ? walletKeyOf(from.walletId, from.currency) : '',
  to: editing ? walletKeyOf(editing.to.walletId, editing.to.currency) : null,
  amount: editing?.from.amount ?? null,
  toAmount: editing && editing.from.currency !== editing.to.currency ? editing.to.amount : null,
  note: editing?.note ?? null,
  paid_at: editing ? editing.paidAt : new Date().toISOString(),
});

/** The form that transfers money between wallets, or edits a transfer. */
export function WalletTransferLayer({ isOpen, onClose, ...given }: Props) {
  // The source, the edited transfer and the starting values come from one callback, so they
  // describe the same transfer. The code below uses these and not the current props.
  const { from, editing, initialValues } = useAtOpening(isOpen, () => {
    const source = given.editing?.from ?? given.from;
    return { from: source, editing: given.editing, initialValues: valuesOf(source, given.editing) };
  });
  const { db } = useSystem();
  const { userId } = useNullableUser();
  const { organizationId } = useOrganization();
  const { trackEvent } = useTracking();
  const { ok: canTransfer, reasons } = useCan(ADD_TRANSFER);
  const refusal = useRefusalText(reasons, 'ليس لديك صلاحية التحويل بين المحافظ');
  // Shared by the layer and the sent amount's input, which makes that input the one to focus
  // first.
  const amountRef = useRef<{ focus: () => void }>(null);
  const isCrossCurrency = useCrossCurrencyWalletTransfersEnabled();

  const { wallets, isLoading } = useCustomWallets();
  // The sides that are already given go in next to the loaded wallets; an absent side is filtered
  // out first.
  const options = walletTransferOptions({
    own: [from, editing?.to].filter((side) => side !== undefined),
    viewCurrencies: useViewCurrencies(),
    wallets,
    ...useWalletLabel(),
  });
  const lockedToCurrency = editing?.to.currency;
  // A wallet is offered if it was the source at the start, or if there is at least one wallet it
  // can transfer to. In an edit it must also have the recorded source currency, since
  // `updateWalletTransfer` throws if the currency differs.
  const sources = options.filter(
    (option) =>
      option.key === initialValues.from ||
      ((!editing || option.currency === editing.from.currency) &&
        destinationsFor(option, options, isCrossCurrency, lockedToCurrency).length > 0),
  );

  // Gives null if a wallet isn't among the options or a needed amount can't be read.
  const sidesOf = (values: TransferValues): TransferSides | null => {
    const source = options.find(({ key }) => key === values.from);
    const destination = options.find(({ key }) => key === values.to);
    const amount = readAmount(values.amount);
    // Within one currency `toAmount` is ignored, even if a value is left in it: 50 sent with 45
    // left over gives 50 on both sides. If neither wallet is found, both currencies are undefined
    // and match, but the next line still returns null.
    const received = source?.currency === destination?.currency ? amount : readAmount(values.toAmount);
    if (!source || !destination || amount === null || received === null) return null;
    return {
      from: { walletId: source.walletId, currency: source.currency, amount },
      to: { walletId: destination.walletId, currency: destination.currency, amount: received },
    };
  };

  const save = useSaveRecord<TransferValues, TransferValues>({
    save: async (values, { transferGroupId }) => {
      // Needed because the Enter key submits even if the button is disabled.
      if (!canTransfer) throw new UserFacingError(refusal);
      // Without two complete sides nothing is written and the result is null.
      const sides = sidesOf(values);
      if (!sides) return null;
      // An emptied date becomes the time of saving, so both ways of saving get a string.
      const transfer = {
        ...sides,
        organizationId,
        note: values.note,
        paidAt: values.paid_at || new Date().toISOString(),
      };
      if (transferGroupId) {
        // With `opened`, the update can tell what the user changed from what was merely displayed.
        // Without it, the entered values are written as they are.
        await updateWalletTransfer(db, { ...transfer, transferGroupId, opened: editing ?? undefined });
        return values;
      }
      // Without a signed-in user the transfer is stored with no creator.
      const createdByMemberId = userId ? await getCurrentMemberId(db, { userId, organizationId }) : null;
      const created = await submitWalletTransfer(db, { ...transfer, createdByMemberId });
      // Sent after the transfer has been stored, so a failed one isn't counted. Edits have
      // returned before this point.
      trackEvent('wallet:transfer_created', {
        sameCurrency: sides.from.currency === sides.to.currency,
        fromKind: walletKindOfId(sides.from.walletId),
        toKind: walletKindOfId(sides.to.walletId),
      });
      // Carries the new group id, and a call that receives this id takes the update branch above
      // instead of creating a second transfer.
      return { ...values, transferGroupId: created.transferGroupId };
    },
    onClose,
    failures: { notStored: 'تعذّر التحويل بين المحفظتين', incomplete: 'تعذّر التحويل بين المحفظتين' },
  });

  return (
    <FormLayer
      title={editing ? 'تعديل التحويل' : 'تحويل بين محفظتين'}
      testID="wallet-transfer"
      isOpen={isOpen}
      onClose={onClose}
      initialFocusRef={amountRef}
      wrapperProps={{ initialValues, onSubmit: save }}
      footer={<TransferFooter submitLabel={editing ? 'حفظ' : 'تحويل'} />}
    >
      <TransferBody
        {...{ options, sources, isLoading, lockedToCurrency }}
        crossCurrencyEnabled={isCrossCurrency}
        initialFocusRef={amountRef}
      />
    </FormLayer>
  );
}

/**
 * A component of its own, so that its hook runs where the layer renders the footer and not in
 * `WalletTransferLayer`, which is outside the layer.
 */
function TransferFooter({ submitLabel }: { submitLabel: string }) {
  const submit = useSubmitProps();
  return (
    <View className="w-full gap-2">
      <FormError />
      <ProtectedButton ability={ADD_TRANSFER} className="min-w-28 self-end" testID="wallet-transfer-submit" {...submit}>
        <ButtonText>{submitLabel}</ButtonText>
      </ProtectedButton>
    </View>
  );
}
