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
  /** The one that a thumb finds first. */
  primaryOnTouch?: 'expense' | 'quickPayment';
};

const EXPENSE = { label: RECORD_EXPENSE_LABEL, icon: ArrowUpRight, testID: 'record-expense-button' };
const PAYMENT = { label: TAKE_PAYMENT_LABEL, icon: Banknote, testID: 'take-payment-button' };

/** Records what the clinic spends and what it gets: buttons for a mouse, floating ones for fingers. */
export function ExpenseAndPaymentTriggers(props: Props) {
  return useIsTouch() ? <FloatingTriggers {...props} /> : <ButtonTriggers {...props} />;
}

/** What is refused floats nowhere: there would be no room to say why. */
const useFab = (given: Trigger | undefined, look: typeof EXPENSE): FabRegistration | undefined => {
  const isAllowed = useCanAll(given ? [given.ability] : []).ok;
  if (!given || !isAllowed) return undefined;
  // People come for either: no icon alone says which it is.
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

/** Where there is little room, the word that both begin or end with is only spoken. */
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
