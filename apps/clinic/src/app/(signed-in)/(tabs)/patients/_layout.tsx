/*
 * Lays out the patient routes, anchored at `index`, which shows `NoPatientChosen`.
 */
import { anchoredAt } from '#/screens/shell/anchoredAt';

export { PatientListLayout as default } from '#/screens/patients/list/PatientListLayout';

export const unstable_settings = anchoredAt('index');
