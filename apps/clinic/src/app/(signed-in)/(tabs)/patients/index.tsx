/*
 * Fills the patients' `index` route, whose address has no patient id.
 */
import { NoPatientChosen } from '#/screens/patients/page/NoPatientChosen';

export default NoPatientChosen;
