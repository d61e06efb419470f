import type { Ability } from '@quorvelane/domain/permissions';
import ArrowUpRight from 'lucide-react-native/icons/arrow-up-right';
import Banknote from 'lucide-react-native/icons/banknote';
import { ButtonIcon, type ButtonProps, ButtonText } from '#/components/Button';
import type { FabRegistration } from '#/components/floating/FabProvider';
import { MultipleFab } from '#/components/floating/MultipleFab';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';
import { useIsAtLeast, useIsTouch } from '#/components/viewport';
import { useCanAll } from '#/library/permissions/useCan';
import { RECORD_EXPENSE_LABEL } from '#/records/payments/recordExpense';
import { TAKE_PAYMENT_FAB_CLASS, TAKE_PAYMENT_LABEL } from '#/records/payments/takePayment';

type Trigger = { ability: Ability; onPress: () => void };

type Props = {
  expense?: Trigger;
  quickPayment?: Trigger;
  /** The main one of the two floating buttons. */
  primaryOnTouch?: 'expense' | 'quickPayment';
};

const EXPENSE = { label: RECORD_EXPENSE_LABEL, icon: ArrowUpRight, testID: 'record-expense-button' };
const PAYMENT = { label: TAKE_PAYMENT_LABEL, icon: Banknote, testID: 'take-payment-button' };

/** The buttons that record expenses and payments; on touch screens they float. */
export function ExpenseAndPaymentTriggers(props: Props) {
  return useIsTouch() ? <FloatingTriggers {...props} /> : <ButtonTriggers {...props} />;
}

/** Without the right, there is no floating button: it would have no room to say why it is disabled. */
const useFab = (given: Trigger | undefined, look: typeof EXPENSE): FabRegistration | undefined => {
  const isAllowed = useCanAll(given ? [given.ability] : []).ok;
  if (!given || !isAllowed) return undefined;
  // Both are used often, and their icons alone don't tell them apart.
  return { ...look, hasWords: true, placement: 'bottom left', onPress: given.onPress };
};

function FloatingTriggers({ expense, quickPayment, primaryOnTouch = 'quickPayment' }: Props) {
  const spend = useFab(expense, EXPENSE);
  const pay = useFab(quickPayment, PAYMENT);
  const payFirst = pay && { ...pay, className: TAKE_PAYMENT_FAB_CLASS };
  if (spend && (primaryOnTouch === 'expense' || !payFirst)) return <MultipleFab primary={spend} secondary1={pay} />;
  return (
    payFirst && (
      <MultipleFab
        primary={payFirst}
        secondary1={spend && { ...spend, className: 'bg-secondary-600 active:bg-secondary-700' }}
      />
    )
  );
}

/** Shorter texts for narrow windows. Screen readers still get the whole label. */
const SHORT: Readonly<Record<string, string>> = { [RECORD_EXPENSE_LABEL]: 'نفقة', [TAKE_PAYMENT_LABEL]: 'قبض' };

function ButtonTriggers({ expense, quickPayment }: Props) {
  const isWide = useIsAtLeast('lg');
  const draw = (
    { label, icon, testID }: typeof EXPENSE,
    trigger: Trigger & Pick<ButtonProps, 'variant' | 'action'>,
  ) => (
    <ProtectedButton size="sm" aria-label={label} testID={testID} {...trigger}>
      <ButtonIcon as={icon} />
      <ButtonText>{(!isWide && SHORT[label]) || label}</ButtonText>
    </ProtectedButton>
  );
  return (
    <>
      {expense && draw(EXPENSE, { ...expense, variant: quickPayment ? 'outline' : 'solid' })}
      {quickPayment && draw(PAYMENT, { ...quickPayment, action: 'positive' })}
    </>
  );
}
