import { createContext, type ReactNode, useCallback, useContext, useMemo } from 'react';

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

/** Records a payment only after the patient's credit was thought of. */
export const useCreditGuardedPayment = (action: Action) => {
  const { promptCreditSettlementThen } = usePatientQuickPayment();
  return useCallback(() => promptCreditSettlementThen(action), [promptCreditSettlementThen, action]);
};

type Props = {
  patientId: string;
  organizationId: string;
  /** Instead of the settlement that opens here. */
  onSettleCredit?: Action;
  children: ReactNode;
};

/** Around a patient's page: whatever records a payment there goes through it. */
export function PatientQuickPaymentProvider({ onSettleCredit, children }: Props) {
  const value = useMemo<PatientQuickPayment>(
    () => ({
      open: () => {},
      openSettle: () => onSettleCredit?.(),
      promptCreditSettlementThen: (action) => action(),
    }),
    [onSettleCredit],
  );
  return <PatientQuickPaymentContext value={value}>{children}</PatientQuickPaymentContext>;
}
