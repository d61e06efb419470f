import type { Services } from '../../services.ts';
import { accountDeletionsOf, type ClinicDeletion } from './accountDeletions.ts';
import { soleOwnedClinics } from './soleOwnedClinics.ts';

/**
 * Locks the clinics that no owner stays in, until the last one goes, and opens those that will stay after all: an owner
 * thought better of it, or somebody else became one.
 */
export const lockClinics = (services: Pick<Services, 'rows' | 'store'>): void => {
  const { rows, store } = services;
  const deletions = accountDeletionsOf(store);
  const locked = new Map(deletions.clinics().map((clinic) => [clinic.organization_id, clinic]));
  const leaving = deletions.list();
  if (leaving.length === 0 && locked.size === 0) return;

  const dueById = new Map<string, ClinicDeletion>();
  // The last owner to go comes last, and takes the clinic along.
  for (const deletion of leaving) {
    for (const { id } of soleOwnedClinics(services, deletion.account_id)) {
      dueById.set(id, { ...deletion, organization_id: id });
    }
  }
  const due = [...dueById.values()];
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
