import { deletePersona, shutOut } from '../auth/deletion/deletePersona.ts';
import { removeClinic } from '../auth/deletion/removeClinic.ts';
import { inSteps } from '../jobs/inSteps.ts';
import type { JobWork } from '../jobs/keepJobs.ts';
import { makeCalendar } from '../sampleClinics/calendar.ts';
import { sharedRows } from '../sampleClinics/sharedRows.ts';
import { applyChange, type RowChange } from '../sync/applyChange.ts';
import { draftReviewClinic } from './draftReviewClinic.ts';
import { reviewSetsOf } from './reviewSets.ts';

/** Fills the clinics of a set, whose accounts are there already, and removes both. The job's id is that of the set. */
export const reviewWork: JobWork = {
  make: async (services, { id, signal, report }) => {
    const { rows, store } = services;
    const set = reviewSetsOf(store).find(id);
    if (!set) return;
    const write = (changes: Iterable<RowChange>) =>
      inSteps(store, signal, changes, (change) => {
        // What an earlier start has written stays: somebody may be at work there.
        if (!rows.read(change.table, change.id)) applyChange(services, null, change);
      });

    // A server without the demonstration has no catalogue yet.
    await write(sharedRows(makeCalendar(new Date()), 0));
    const clinics = set.slots.flatMap(({ organizations, personas }) => {
      const userIds = Object.fromEntries(personas.map(({ key, userId }) => [key, userId]));
      return organizations.map((clinic) => ({ clinic, userIds }));
    });
    for (const [index, { clinic, userIds }] of clinics.entries()) {
      report('clinics', index, clinics.length);
      await write(draftReviewClinic(set, clinic, userIds));
    }
  },

  clean: async (services, { id, signal, report }) => {
    const { accounts, store } = services;
    const slots = reviewSetsOf(store).find(id)?.slots ?? [];
    const clinics = slots.flatMap(({ organizations }) => organizations);
    const userIds = slots
      .flatMap(({ personas }) => personas.map(({ userId }) => userId))
      // Reviewers may have deleted theirs.
      .filter((userId) => accounts.findAccount({ id: userId }));
    shutOut(services, userIds);
    for (const [index, clinic] of clinics.entries()) {
      report('removing', index, clinics.length);
      await removeClinic(services, clinic.id, signal);
    }
    for (const userId of userIds) await deletePersona(services, userId, signal);
  },
};
