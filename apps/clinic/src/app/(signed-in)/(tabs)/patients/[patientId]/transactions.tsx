/*
 * Renders a redirect for this address; `patientId` has to match the folder's `[patientId]`.
 */
import { LegacyPatientTransactionsQueryRedirect } from '#/screens/patients/page/LegacyPatientTransactionsQueryRedirect';

export default () => <LegacyPatientTransactionsQueryRedirect routeParams={['patientId']} />;
