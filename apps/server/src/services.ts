import { join } from 'node:path';
import { featureSwitchesOf } from './analytics/featureSwitches.ts';
import { usageEventsOf } from './analytics/usageEvents.ts';
import { reviewSetsOf } from './appReview/reviewSets.ts';
import { auditLog } from './audit/auditLog.ts';
import { type Accounts, makeAccounts } from './auth/accounts.ts';
import { backupSettingsOf } from './backups/backupSettings.ts';
import { backupsBegunOf } from './backups/backupsBegun.ts';
import { driveLinksOf } from './backups/driveLinks.ts';
import { copiedPeopleOf } from './clone/copiedPeople.ts';
import { consentRecordsOf } from './consent/consentRecords.ts';
import { linkRequestsOf } from './deviceLinks/linkRequests.ts';
import { calendarLinksOf } from './googleCalendar/calendarLinks.ts';
import { conversationsOf } from './helpdesk/conversations.ts';
import { widgetTokensOf } from './helpdesk/widgetTokens.ts';
import { inviteSettersOf } from './invites/inviteSetters.ts';
import { jobsOf } from './jobs/jobs.ts';
import { makeBucketStorage } from './objects/bucketStorage.ts';
import { type FolderStorage, makeFolderStorage } from './objects/folderStorage.ts';
import { makeObjects, type Objects } from './objects/objects.ts';
import { clinicOpeningsOf } from './onboarding/clinicOpenings.ts';
import { completeEarlierMembers } from './onboarding/completeOnboarding.ts';
import { memberOnboardingsOf } from './onboarding/memberOnboardings.ts';
import { clinicAssignmentsOf } from './operators/clinicAssignments.ts';
import { clinicBansOf } from './operators/clinicBans.ts';
import { followNames } from './operators/foldedNames.ts';
import { followPlatformRoleTable, platformGrantsOf } from './operators/platformGrants.ts';
import { platformHistoryOf } from './operators/platformHistory.ts';
import { makeOutbox, type Outbox } from './outbox/outbox.ts';
import { appointmentChanges } from './reminders/appointmentChanges.ts';
import { dueAppointments } from './reminders/dueAppointments.ts';
import { reminderLog } from './reminders/reminderLog.ts';
import { followRoleTable } from './rights/followRoleTable.ts';
import { reviewsOf } from './signUps/reviews.ts';
import { makeRows, type Rows } from './store/rows.ts';
import { openStore, type Store } from './store/store.ts';
import { serverStarts } from './sync/serverStarts.ts';
import { creditDeposits } from './sync/upload/creditDeposits.ts';
import { foldedRows } from './sync/upload/foldedRows.ts';
import { uploadQueues } from './sync/upload/uploadQueues.ts';
import { waitingUploadsOf } from './sync/upload/waitingUploads.ts';
import { removedMembershipsOf } from './team/removedMemberships.ts';
import { capabilityLevelsOf } from './updates/capabilityLevels.ts';
import { knownBuildsOf } from './updates/knownBuilds.ts';

export type Services = {
  store: Store;
  rows: Rows;
  accounts: Accounts;
  outbox: Outbox;
  objects: Objects;
  /** Unless the bytes of files lie elsewhere. */
  folder?: FolderStorage;
  /** The server's own address, as in http://localhost:3000 */
  origin(): string;
};

/** Services with tables of their own. */
const prepared = [
  auditLog,
  foldedRows,
  creditDeposits,
  uploadQueues,
  waitingUploadsOf,
  serverStarts,
  usageEventsOf,
  featureSwitchesOf,
  consentRecordsOf,
  linkRequestsOf,
  inviteSettersOf,
  calendarLinksOf,
  reminderLog,
  appointmentChanges,
  dueAppointments,
  backupSettingsOf,
  backupsBegunOf,
  driveLinksOf,
  clinicOpeningsOf,
  memberOnboardingsOf,
  removedMembershipsOf,
  widgetTokensOf,
  conversationsOf,
  knownBuildsOf,
  capabilityLevelsOf,
  platformGrantsOf,
  platformHistoryOf,
  clinicBansOf,
  clinicAssignmentsOf,
  jobsOf,
  reviewsOf,
  reviewSetsOf,
  copiedPeopleOf,
];

/** `objectStorage`: the address of a bucket (see `bucketStorage.ts`) that takes the place of the folder for files. */
export const makeServices = (dataDir: string, origin: () => string, objectStorage?: string): Services => {
  const store = openStore(dataDir);
  // In one transaction: creating some ninety tables one by one would wait for the disk ninety times.
  return store.transaction(() => {
    const rows = makeRows(store);
    const accounts = makeAccounts({ store, rows, origin });
    for (const prepare of prepared) prepare(store);
    followRoleTable(store, rows);
    followPlatformRoleTable(store, rows);
    completeEarlierMembers(store, rows);
    followNames(store, rows);
    const storage = objectStorage
      ? { bucket: makeBucketStorage(objectStorage) }
      : { folder: makeFolderStorage(join(dataDir, 'objects'), store) };
    const objects = makeObjects({ store, rows }, storage.bucket ?? storage.folder);
    return { store, rows, accounts, outbox: makeOutbox(store), objects, folder: storage.folder, origin };
  });
};
