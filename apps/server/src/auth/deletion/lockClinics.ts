import type { Services } from '../../services.ts';
import { accountDeletionsOf, type ClinicDeletion } from './accountDeletions.ts';
import { soleOwnedClinics } from './soleOwnedClinics.ts';

/**
 * Locks the clinics that will go with their only owner, and opens those that will stay after all: the owner thought
 * better of it, or somebody else became an owner too.
 */
export const lockClinics = ({ rows, store }: Pick<Services, 'rows' | 'store'>): void => {
  const deletions = accountDeletionsOf(store);
  const locked = new Map(deletions.clinics().map((clinic) => [clinic.organization_id, clinic]));
  const leaving = deletions.list();
  if (leaving.length === 0 && locked.size === 0) return;

  const due = leaving.flatMap((deletion) =>
    soleOwnedClinics(rows, deletion.account_id).map(({ id }): ClinicDeletion => ({ ...deletion, organization_id: id })),
  );
  const write = (organizationId: string, date: string | null) => {
    const clinic = rows.read('organizations', organizationId);
    if (clinic) rows.write('organizations', { ...clinic, deletion_scheduled_for: date });
  };
  const changed = due.filter((clinic) => locked.get(clinic.organization_id)?.scheduled_for !== clinic.scheduled_for);
  for (const { organization_id } of due) locked.delete(organization_id);
  if (changed.length === 0 && locked.size === 0) return;

  store.transaction(() => {
    for (const organizationId of locked.keys()) {
      write(organizationId, null);
      deletions.removeClinic(organizationId);
    }
    for (const clinic of changed) {
      write(clinic.organization_id, clinic.scheduled_for);
      deletions.addClinic(clinic);
    }
  });
};
