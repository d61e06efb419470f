import type { TestIdentity } from '../auth/testIdentities.ts';
import { isBanned } from '../operators/isBanned.ts';
import { rightsOf } from '../rights/rightsOf.ts';
import type { Services } from '../services.ts';
import { perStore } from '../store/perStore.ts';
import { backupSettingsOf } from './backupSettings.ts';

/** The account of Google that gets a clinic's copies. */
export type DriveLink = {
  organization_id: string;
  /** The person's lasting id with Google. */
  subject: string;
  email: string;
  /** Who connected it. */
  user_id: string;
  /** Google takes no more copies, until the person agrees anew. */
  needs_consent: 0 | 1;
  /** How many more Google takes before the person withdraws the consent; null for one that holds. */
  copies_left: number | null;
};

/** Withdraws its first consent after one copy, as a person can do on Google's own pages. */
export const LOSES_CONSENT = 'google-yousef';

export const driveLinksOf = perStore(({ sqlite, transaction }) => {
  const select = sqlite.prepare<[string], DriveLink>('select * from backup_drives where organization_id = ?');
  const selectAll = sqlite.prepare<[], DriveLink>('select * from backup_drives');
  const save = sqlite.prepare<DriveLink>(`
    insert or replace into backup_drives
    values (@organization_id, @subject, @email, @user_id, @needs_consent, @copies_left)
  `);
  const remove = sqlite.prepare('delete from backup_drives where organization_id = ?');

  return {
    find: (organizationId: string) => select.get(organizationId),
    clinics: () => selectAll.all().map(({ organization_id }) => organization_id),
    save: (link: DriveLink) => void transaction(() => save.run(link)),
    remove: (organizationId: string) => void transaction(() => remove.run(organizationId)),
  };
});

export const mayKeepCopies = ({ rows }: Pick<Services, 'rows'>, userId: string, organizationId: string): boolean =>
  !isBanned(rows, userId) && rightsOf(rows, userId, organizationId)?.may('org_backups.read') === true;

/**
 * The connected Drive. The connection ends with the right of the member who made it: the Drive may be their own, and
 * would go on receiving all patients.
 */
export const findDrive = (
  services: Pick<Services, 'rows' | 'store'>,
  organizationId: string,
): DriveLink | undefined => {
  const links = driveLinksOf(services.store);
  const link = links.find(organizationId);
  if (!link || mayKeepCopies(services, link.user_id, organizationId)) return link;
  links.remove(organizationId);
  return undefined;
};

/** Also makes the Drive the destination of the clinic's copies. */
export const connectDrive = (
  { store }: Pick<Services, 'store'>,
  { organizationId, userId }: { organizationId: string; userId: string },
  { subject, email }: Pick<TestIdentity, 'subject' | 'email'>,
): void => {
  const links = driveLinksOf(store);
  const settings = backupSettingsOf(store);
  store.transaction(() => {
    const isFirstConsent = links.find(organizationId)?.subject !== subject;
    links.save({
      organization_id: organizationId,
      subject,
      email,
      user_id: userId,
      needs_consent: 0,
      copies_left: subject === LOSES_CONSENT && isFirstConsent ? 1 : null,
    });
    settings.save(organizationId, { ...settings.read(organizationId), destination: 'google_drive' });
  });
};

export const disconnectDrive = ({ store }: Pick<Services, 'store'>, organizationId: string): void => {
  const settings = backupSettingsOf(store);
  store.transaction(() => {
    driveLinksOf(store).remove(organizationId);
    settings.save(organizationId, { ...settings.read(organizationId), destination: 'supabase_storage' });
  });
};
