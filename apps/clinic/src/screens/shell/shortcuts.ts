import type { QuickAction } from '../../device/quickActions';
import { ADD_PATIENT_LABEL } from '../../records/patients/patientAbilities';

/** What the application's icon offers on a phone. */
export const shortcuts: readonly QuickAction[] = [
  {
    id: '0',
    title: ADD_PATIENT_LABEL,
    icon: 'newpatient',
    params: { href: '/patients?new=patient', replace: true },
  },
];
