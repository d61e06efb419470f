/*
 * Passes one live wallet total through a form: the body displays it, the preview and the footer
 * compare it with the entered amount, and saving hands both amounts to
 * `submitBalanceWalletTransaction`. The sign of the difference decides the rest: above zero it is
 * a deposit, below zero a withdrawal, each with its own right, and at zero nothing is recorded.
 * The preview and the footer get the entered amount through `useFormValue` instead of props, so
 * they belong inside the `FormLayer`.
 */
import type { Ability } from '@quorvelane/domain/permissions';
import { type RefObject, useMemo, useRef } from 'react';
import { type TextInput, View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { FormError, FormLayer } from '#/components/forms/fieldKit/FormLayer';
import { TextAreaField } from '#/components/forms/fieldKit/textFields';
import { useFieldErrors } from '#/components/forms/fieldKit/useFieldErrors';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { useSaveRecord } from '#/components/forms/fieldKit/useSaveRecord';
import { useSubmitProps } from '#/components/forms/fieldKit/useSubmitProps';
import { MathNumberInputField } from '#/components/forms/fieldKit/valueFields';
import { required } from '#/components/forms/validators';
import type { FocusRef } from '#/components/layers/Modal.types';
import type { ResponsiveLayerProps } from '#/components/layers/ResponsiveLayer';
import { StyledCurrency } from '#/components/money/StyledCurrency';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';
import { useRefusalText } from '#/components/permissions/useRefusalText';
import { Text } from '#/components/Text';
import { skipToken, useLiveQuery, useSystem } from '#/library/data/liveQueries';
import { useCan } from '#/library/permissions/useCan';
import { useTracking } from '#/library/tracking/useTracking';
import { getCurrentMemberId } from '#/library/user/queries';
import { useNullableUser } from '#/library/user/userContext';
import { type AmountValue, readAmount } from '#/utils/evaluateExpression';
import { UserFacingError } from '#/utils/UserFacingError';
import { walletKindOfId } from '../wallets/walletKeys';
import { useWalletIncludeCredits } from '../walletTotals/useWalletIncludeCredits';
import { submitBalanceWalletTransaction } from './submitBalanceWalletTransaction';
import { walletDifference } from './walletDifference';
import { createBuildWalletTotalQuery, type Wallet } from './walletTotal';

type Props = Wallet &
  Pick<ResponsiveLayerProps, 'onOpen' | 'initialFocusRef' | 'finalFocusRef'> & {
    walletLabel: string | null;
    /** The total to show until the layer has read the current one. */
    currentTotal: number;
    /**
     * Adds a warning that the recorded difference may be inexact; saving stays possible.
     */
    isTotalIncomplete?: boolean;
    isOpen: boolean;
    onClose: () => void;
  };

type Correction = { onHand: AmountValue; note: string };
const NOTHING_ENTERED: Correction = { onHand: '', note: '' };
const DEPOSIT: Ability = { on: 'wallet_balancing', action: 'deposit' };
const WITHDRAW: Ability = { on: 'wallet_balancing', action: 'withdraw' };

/**
 * The query is skipped while the layer is closed or while it is unknown whether credits count. The
 * result is then undefined, so that the caller can fall back to the total it was given.
 */
const useWalletTotal = ({ organizationId, currency, walletId }: Wallet, isWanted: boolean) => {
  const includeCredits = useWalletIncludeCredits(organizationId);
  const build = useMemo(
    () =>
      isWanted && includeCredits !== undefined
        ? createBuildWalletTotalQuery({ organizationId, currency, walletId }, includeCredits)
        : skipToken,
    [isWanted, organizationId, currency, walletId, includeCredits],
  );
  const { data } = useLiveQuery(build, 'wallets:total-to-correct');
  // No data yet stays undefined, but a result without a row or with a null total is 0. That is a
  // known total, which the caller's `??` keeps instead of replacing it with `currentTotal`.
  return data && (data[0]?.total ?? 0);
};

/** The form that corrects a wallet: the user enters the counted amount, and the difference to the total is recorded. */
export function BalanceWalletLayer({
  organizationId,
  currency,
  walletId,
  walletLabel,
  currentTotal,
  isTotalIncomplete = false,
  isOpen,
  onClose,
  initialFocusRef,
  ...layer
}: Props) {
  const { db } = useSystem();
  // Without a user id, the correction is recorded with null as its creator.
  const { userId } = useNullableUser();
  const { trackEvent } = useTracking();
  const ownRef = useRef<{ focus: () => void }>(null);
  // The layer's initial focus and the amount field must share one ref, whether it comes from the
  // caller or from here.
  const firstField = initialFocusRef ?? ownRef;
  const total = useWalletTotal({ organizationId, currency, walletId }, isOpen) ?? currentTotal;
  // Both rights are read on each render, because hooks can't wait until the direction is known.
  // The keys `in` and `out` are the values of `direction` in `save`, which looks up the right and
  // its refusal text by them.
  const rights = { in: useCan(DEPOSIT), out: useCan(WITHDRAW) };
  const refusals = {
    in: useRefusalText(rights.in.reasons, 'ليس لديك صلاحية الإيداع في المحفظة'),
    out: useRefusalText(rights.out.reasons, 'ليس لديك صلاحية السحب من المحفظة'),
  };

  const save = useSaveRecord({
    save: async (values: Correction) => {
      const onHand = readAmount(values.onHand);
      const difference = onHand === null ? 0 : walletDifference(onHand, total);
      // Returns the values as after a recording instead of throwing: a wallet that matches the
      // counted amount needs no row.
      if (onHand === null || difference === 0) return values;
      // With a total of 120 and 100 on hand, the difference is -20, so the direction is `out` and
      // the right to withdraw is needed.
      const direction = difference > 0 ? 'in' : 'out';
      // Thrown before anything is written, with the text for the direction that was refused.
      if (!rights[direction].ok) throw new UserFacingError(refusals[direction]);
      // Takes both amounts instead of the difference, because it reads the total again within its
      // database transaction and throws if that differs from `currentTotal`. If a payment of 30
      // came in meanwhile, the user has to look again, and no difference that is off by 30 gets
      // recorded.
      await submitBalanceWalletTransaction(db, {
        organizationId,
        currency,
        walletId,
        currentTotal: total,
        onHand,
        createdByMemberId: userId ? await getCurrentMemberId(db, { userId, organizationId }) : null,
        note: values.note,
      });
      // Reached only once the correction is stored, since a failed submission throws above. The
      // event carries the direction and the kind of wallet, but neither amounts nor the note.
      trackEvent('wallet:correction_recorded', { direction, kind: walletKindOfId(walletId) });
      return values;
    },
    onClose,
    failures: { notStored: 'تعذّر تصحيح المحفظة', incomplete: 'تعذّر تصحيح المحفظة' },
  });

  return (
    <FormLayer
      {...layer}
      title={walletLabel ? `تصحيح المحفظة: ${walletLabel}` : 'تصحيح المحفظة'}
      testID="balance-wallet"
      isOpen={isOpen}
      onClose={onClose}
      initialFocusRef={firstField}
      wrapperProps={{ initialValues: NOTHING_ENTERED, onSubmit: save }}
      footer={<BalanceFooter total={total} />}
    >
      <BalanceBody {...{ total, currency, isTotalIncomplete, firstField }} />
    </FormLayer>
  );
}

type BodyProps = { total: number; currency: string; isTotalIncomplete: boolean; firstField: FocusRef };

function BalanceBody({ total, currency, isTotalIncomplete, firstField }: BodyProps) {
  // What counts here is whether a field's name is a key of the errors, not what its error says.
  const errors = useFieldErrors();
  return (
    <View className="gap-4">
      <View className="gap-1">
        <View className="flex-row items-center justify-between gap-2">
          <Text>الرصيد الحالي للمحفظة</Text>
          <StyledCurrency amount={total} currency={currency} bold compact={false} />
        </View>
        {isTotalIncomplete && (
          <Text className="text-sm text-warning-700">
            الرصيد الحالي لا يشمل بعض المعاملات المالية، فقد لا يكون الفرق المسجَّل دقيقًا.
          </Text>
        )}
      </View>
      <Text className="text-sm text-typography-600">
        أدخِل المبلغ الموجود فعليًّا لديك بهذه العملة، وسنسجّل الفرق لتصحيح المحفظة.
      </Text>
      <MathNumberInputField<Correction>
        ref={firstField as RefObject<TextInput | null>}
        name="onHand"
        label="المبلغ الموجود فعليًّا"
        currency={currency}
        validate={required}
        isValidatable={'onHand' in errors}
        testID="balance-wallet-on-hand"
      />
      <TextAreaField<Correction>
        name="note"
        label="ملاحظات"
        isOptional
        isValidatable={'note' in errors}
        testID="balance-wallet-note"
      />
      <DifferencePreview {...{ total, currency }} />
    </View>
  );
}

/** The difference between the entered amount and the total; null while no amount is entered. */
const useDifference = (total: number): number | null => {
  // Uses the same `readAmount` and `walletDifference` as `save`, so that the preview and the
  // footer's ability agree with what is recorded.
  const onHand = readAmount(useFormValue<AmountValue & {}>('onHand'));
  return onHand === null ? null : walletDifference(onHand, total);
};

function DifferencePreview({ total, currency }: { total: number; currency: string }) {
  const difference = useDifference(total);
  // Null and 0 must stay apart: nothing entered shows no preview, while 0 tells the user that the
  // wallet matches.
  if (difference === null) return null;
  if (difference === 0) {
    return <Text testID="balance-wallet-preview">المحفظة مطابقة للمبلغ الموجود، لا حاجة لتسجيل أيّ فرق.</Text>;
  }
  // The direction is told by the text and the colour, so the amount is shown without its sign: -20
  // reads as a withdrawal of 20.
  const isMore = difference > 0;
  return (
    <View testID="balance-wallet-preview" className="flex-row items-center justify-between gap-2">
      <Text className={isMore ? 'text-success-700' : 'text-error-700'}>
        {isMore ? 'سنودع في المحفظة' : 'سنسحب من المحفظة'}
      </Text>
      <StyledCurrency
        amount={Math.abs(difference)}
        currency={currency}
        bold
        compact={false}
        variant={isMore ? 'positive' : 'negative'}
      />
    </View>
  );
}

function BalanceFooter({ total }: { total: number }) {
  // Null and 0 both lead to the plain button, which asks for no right, because saving then records
  // nothing. Any other difference asks for the right of its direction, so the needed ability can
  // change while the user types: with a total of 120, entering 100 needs the right to withdraw,
  // and 150 the right to deposit.
  const difference = useDifference(total);
  const button = {
    ...useSubmitProps(),
    className: 'min-w-28 self-end',
    testID: 'balance-wallet-save',
    children: <ButtonText>حفظ</ButtonText>,
  };
  return (
    <View className="w-full gap-2">
      <FormError />
      {difference ? (
        <ProtectedButton ability={difference > 0 ? DEPOSIT : WITHDRAW} {...button} />
      ) : (
        <Button {...button} />
      )}
    </View>
  );
}
