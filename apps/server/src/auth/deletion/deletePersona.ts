import { clinicOpeningsOf } from '../../onboarding/clinicOpenings.ts';
import type { Services } from '../../services.ts';
import { deleteAccount } from './deleteAccount.ts';
import { removeClinic } from './removeClinic.ts';

/** Signs made-up people out for good: somebody would go on writing into a clinic while it is emptied. */
export const shutOut = ({ accounts, store }: Services, userIds: readonly string[]): void =>
  store.transaction(() => {
    for (const userId of userIds) {
      accounts.removePassword(userId);
      accounts.endSessions(userId);
    }
  });

/** Deletes somebody made up with all clinics that were opened as this person, whoever else owns them by now. */
export const deletePersona = async (services: Services, userId: string, signal: AbortSignal): Promise<void> => {
  for (const { organization_id } of clinicOpeningsOf(services.store).since(userId, '')) {
    await removeClinic(services, organization_id, signal);
  }
  await deleteAccount(services, userId, signal);
};
