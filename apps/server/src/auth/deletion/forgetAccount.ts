/*
 * Removes a person from the server in one transaction while their clinics live on. Memberships are
 * ended as ordinary changes under the person's own name, then the profile is cut down or removed,
 * then personal rows, files and the records kept outside the synced tables go. The account itself
 * goes last.
 */
import { randomUUID } from 'node:crypto';
import { describe, syncedTableNames } from '@quorvelane/domain/tables';
import { conversationsOf } from '../../helpdesk/conversations.ts';
import { widgetTokensOf } from '../../helpdesk/widgetTokens.ts';
import { closeLapsedInvites } from '../../invites/closeLapsedInvites.ts';
import { clinicOpeningsOf } from '../../onboarding/clinicOpenings.ts';
import { memberOnboardingsOf } from '../../onboarding/memberOnboardings.ts';
import { clinicAssignmentsOf } from '../../operators/clinicAssignments.ts';
import { platformHistoryOf } from '../../operators/platformHistory.ts';
import type { Services } from '../../services.ts';
import { userScope } from '../../store/bucketsOf.ts';
import { syncLogOf } from '../../store/syncLog.ts';
import { applyChanges } from '../../sync/applyChange.ts';
import { waitingUploadsOf } from '../../sync/upload/waitingUploads.ts';

/** Rows that are about the user alone, in whichever clinics they are shown. */
const personalTables = syncedTableNames.filter((table) => {
  // Profiles are left out since they need a choice of their own: with any membership, the name has
  // to stay.
  const { read, columns } = describe(table);
  return table !== 'user_profiles' && 'user_id' in columns && (read === 'user' || read === 'colleagues');
});

/** Deletes an account, but none of its clinics. They keep their records, and the name of who treated their patients. */
export const forgetAccount = (services: Services, userId: string): void => {
  const { accounts, rows, store } = services;
  store.transaction(() => {
    const now = new Date().toISOString();
    // Read before anything changes and with the ended ones included: somebody who left their last
    // clinic a year ago still has one membership here, so their profile is kept.
    const memberships = rows.find('user_organization_associations', { user_id: userId });
    // Their colleagues read in the history why they are gone.
    const actor = { userId, batchId: randomUUID() };
    // Memberships that ended earlier are passed over, or their date would be replaced by today's.
    applyChanges(
      services,
      actor,
      memberships
        .filter(({ disabled_at }) => !disabled_at)
        .map((row) => ({ table: 'user_organization_associations', id: row.id, row: { ...row, disabled_at: now } })),
    );
    for (const { organization_id } of memberships) {
      if (organization_id) closeLapsedInvites(services, actor, { organizationId: organization_id, userId });
    }

    for (const { id, first_name, last_name, title } of rows.find('user_profiles', { user_id: userId })) {
      // Without a membership, no clinic has records that need the name.
      if (memberships.length === 0) rows.remove('user_profiles', id);
      else rows.write('user_profiles', { id, user_id: userId, first_name, last_name, title, updated_at: now });
    }
    for (const table of personalTables) {
      // The cast is needed because the type of the filter differs by table; `personalTables` has
      // made sure that each has a `user_id`.
      for (const { id } of rows.find(table, { user_id: userId } as never)) rows.remove(table, id);
    }
    // Files with an `organization_id` belong to a clinic and stay, even if this person owns them.
    for (const { id } of rows.find('files', { owner_user_id: userId, organization_id: null })) rows.remove('files', id);

    memberOnboardingsOf(store).forgetUser(userId);
    clinicOpeningsOf(store).forgetUser(userId);
    clinicAssignmentsOf(store).forgetOperator(userId);
    platformHistoryOf(store).forgetDetails(userId);
    waitingUploadsOf(store).forgetUser(userId);
    conversationsOf(store).forgetUser(userId);
    widgetTokensOf(store).forgetUser(userId);
    // After the rows above, since removing them can itself be logged for this user.
    syncLogOf(store).forget(userScope(userId));
    accounts.removeAccount(userId);
  });
};
