/*
 * Shows the shared archived badge with a patient's test id.
 */
import { ArchivedBadge } from '#/components/ArchivedBadge';

export const ArchivedPatientBadge = () => <ArchivedBadge testID="archived-patient-badge" />;
