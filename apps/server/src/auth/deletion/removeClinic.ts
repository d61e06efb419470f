/*
 * Takes a clinic away in two phases. The bulk goes first, in steps that the signal can end: the
 * rows, then the logs and deposits. One closing transaction then removes the clinic, its members
 * and the small records about it.
 */
import { auditLog } from '../../audit/auditLog.ts';
import { untilDone } from '../../jobs/inSteps.ts';
import { clinicOpeningsOf } from '../../onboarding/clinicOpenings.ts';
import { memberOnboardingsOf } from '../../onboarding/memberOnboardings.ts';
import { clinicAssignmentsOf } from '../../operators/clinicAssignments.ts';
import { clinicBansOf } from '../../operators/clinicBans.ts';
import { reminderLog } from '../../reminders/reminderLog.ts';
import type { Services } from '../../services.ts';
import { syncLogOf } from '../../store/syncLog.ts';
import { creditDeposits } from '../../sync/upload/creditDeposits.ts';
import { waitingUploadsOf } from '../../sync/upload/waitingUploads.ts';
import { emptyClinic } from './emptyClinic.ts';

/**
 * Deletes a clinic for good, with all that the server keeps of it. Called again, it goes on where it was interrupted.
 */
export const removeClinic = async (services: Services, id: string, signal: AbortSignal): Promise<void> => {
  const { rows, store } = services;
  await emptyClinic(services, id, signal);
  // `forgetSome` is called apart from its object, so none of the three may rely on `this`.
  for (const { forgetSome } of [auditLog(store), reminderLog(store), creditDeposits(store)]) {
    await untilDone(store, signal, () => forgetSome(id));
  }
  // Memberships go together with the clinic: as long as they stand, `soleOwnedClinics` still finds
  // it for its owner, and `deleteAccount` can take it up again.
  store.transaction(() => {
    rows.remove('organizations', id);
    const members = rows.find('user_organization_associations', { organization_id: id });
    for (const member of members) rows.remove('user_organization_associations', member.id);
    // Follows the removals above, which may have been logged for the clinic anew.
    syncLogOf(store).forget(id);
    memberOnboardingsOf(store).forgetClinic(id);
    clinicOpeningsOf(store).forgetClinic(id);
    clinicBansOf(store).lift(id);
    clinicAssignmentsOf(store).forgetClinic(id);
    waitingUploadsOf(store).forgetClinic(id);
  });
};
