import type { QuickAction } from '#/device/quickActions';
import { ADD_PATIENT_LABEL } from '#/records/patients/patientAbilities';
import { RECORD_EXPENSE_LABEL } from '#/records/payments/recordExpense';
import { TAKE_PAYMENT_LABEL } from '#/records/payments/takePayment';

/** The shortcuts of the application's icon on a phone. */
export const shortcuts: readonly QuickAction[] = [
  {
    id: '0',
    title: ADD_PATIENT_LABEL,
    icon: 'newpatient',
    params: { href: '/patients?new=patient', replace: true },
  },
  {
    id: '1',
    title: TAKE_PAYMENT_LABEL,
    icon: 'payment',
    params: { href: '/transactions/all?new=payment', replace: true },
  },
  {
    id: '2',
    title: RECORD_EXPENSE_LABEL,
    icon: 'expense',
    params: { href: '/transactions/all?new=expense', replace: true },
  },
];
