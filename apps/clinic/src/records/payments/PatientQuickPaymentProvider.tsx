import { hasPositiveAmount, hasPositiveBalance } from '@quorvelane/domain/transactionKinds';
import {
  createContext,
  type ReactNode,
  type RefObject,
  Suspense,
  useCallback,
  useContext,
  useMemo,
  useRef,
} from 'react';
import { useAlert } from '#/components/alert/useConfirm';
import { useLazyLayer } from '#/components/layers/useLazyLayer';
import { lazyPart } from '#/components/lazyPart';
import { useIsPainted } from '#/components/useIsPainted';
import { usePatientBalance } from './credit/usePatientBalance';
import { usePatientDebts } from './quickPayment/usePatientDebts';

const QuickPaymentLayer = lazyPart(async () => ({
  default: (await import('./quickPayment/QuickPaymentLayer')).QuickPaymentLayer,
}));
const CreditSettlementLayer = lazyPart(async () => ({
  default: (await import('./credit/CreditSettlementLayer')).CreditSettlementLayer,
}));

type Action = () => void;

type PatientQuickPayment = {
  /** Takes money of the patient. */
  open: Action;
  /** Pays treatments from the patient's credit. */
  openSettle: Action;
  /** Offers to use up the patient's credit first. */
  promptCreditSettlementThen: (action: Action) => void;
};

const PatientQuickPaymentContext = createContext<PatientQuickPayment>({
  open: () => {},
  openSettle: () => {},
  promptCreditSettlementThen: (action) => action(),
});

export const usePatientQuickPayment = () => useContext(PatientQuickPaymentContext);

/** Wraps an action that records a payment: if the patient has unused credit, it first offers to use that. */
export const useCreditGuardedPayment = (action: Action) => {
  const { promptCreditSettlementThen } = usePatientQuickPayment();
  return useCallback(() => promptCreditSettlementThen(action), [promptCreditSettlementThen, action]);
};

type UnusedCreditProps = Pick<Props, 'patientId' | 'organizationId'> & { answer: RefObject<boolean> };

/**
 * Renders nothing. It keeps `answer` up to date: whether the patient has both credit and debts. Its query also preloads
 * the debts for the payment form.
 */
function UnusedCredit({ patientId, organizationId, answer }: UnusedCreditProps) {
  const { balancesByCurrency } = usePatientBalance(patientId);
  const { items: debts } = usePatientDebts({ patientProfileId: patientId, organizationId });
  const hasDebt = debts.some(({ remaining_amount }) => hasPositiveAmount(Number(remaining_amount)));
  answer.current = hasDebt && hasPositiveBalance(balancesByCurrency);
  return null;
}

type Props = {
  patientId: string;
  organizationId: string;
  /** Replaces the settlement layer that this provider opens. */
  onSettleCredit?: Action;
  children: ReactNode;
};

/** Wraps a patient's page. Everything there that records a payment goes through it. */
export function PatientQuickPaymentProvider({ patientId, organizationId, onSettleCredit, children }: Props) {
  const alert = useAlert();
  const payment = useLazyLayer();
  const settlement = useLazyLayer();

  const openSettle = onSettleCredit ?? settlement.open;
  // Read from a ref when a payment begins, so that callers do not render again with each payment.
  const hasUnusedCredit = useRef(false);
  const isPainted = useIsPainted();

  const openPayment = payment.open;
  const value = useMemo<PatientQuickPayment>(() => {
    const promptCreditSettlementThen = (action: Action) => {
      if (!hasUnusedCredit.current) return action();
      alert('تسوية الرصيد', 'لدى هذا المريض رصيد غير مُسوّى. هل تودّ تسوية الرصيد أولاً قبل تسجيل دفعات جديدة؟', [
        { text: 'تسوية الرصيد', onPress: openSettle },
        // "cancel" only for its look: pressing it continues with the payment.
        { text: 'تخطّي الرصيد ومتابعة تسجيل الدفعات', style: 'cancel', onPress: action },
      ]);
    };
    return { open: () => promptCreditSettlementThen(openPayment), openSettle, promptCreditSettlementThen };
  }, [alert, openPayment, openSettle]);
  return (
    <PatientQuickPaymentContext value={value}>
      {children}
      {isPainted && <UnusedCredit answer={hasUnusedCredit} {...{ patientId, organizationId }} />}
      <Suspense fallback={null}>
        {payment.isWanted && (
          <QuickPaymentLayer
            organizationId={organizationId}
            lockedPatientProfileId={patientId}
            isOpen={payment.isOpen}
            onClose={payment.close}
          />
        )}
        {settlement.isWanted && (
          <CreditSettlementLayer
            organizationId={organizationId}
            patientProfileId={patientId}
            isOpen={settlement.isOpen}
            onClose={settlement.close}
          />
        )}
      </Suspense>
    </PatientQuickPaymentContext>
  );
}
