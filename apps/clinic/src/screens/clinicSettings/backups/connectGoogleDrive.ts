import { openTabStore } from '#/device/keyValue';
import { trpc } from '#/library/api/trpc';
import { env$ } from '#/library/environment/environment';
import { withStepUp } from '#/library/session/stepUp';
import { persistedDevice$ } from '#/library/storage/persisted';
import { openUrl } from './openUrl';

/** Google's consent was asked for, and how that ended was not told yet. Stored: in a browser its page ends this one. */
const awaitsConsent$ = persistedDevice$('awaitsDriveConsent', false, openTabStore);
/** Asked for before the application was started: whoever sees it now has come back. */
let hasReturned = awaitsConsent$.peek();

/** Opens the page on which a person lets the clinic's copies be written to their Drive. */
export const connectGoogleDrive = async (organizationId: string): Promise<void> => {
  const redirectUrl = `${env$.peek().appBaseUrl}/settings/backups`;
  const { url } = await withStepUp(
    () => trpc.scheduledExport.getConnectUrl.query({ redirectUrl, organizationId }),
    'لربط Google Drive بالنسخ الاحتياطي',
  );
  awaitsConsent$.set(true);
  await openUrl(url);
};

/** How the consent ended, told once; undefined while nobody was asked, or a phone's browser still shows the page. */
export const takeConsentResult = (isConnected: boolean): 'given' | 'refused' | undefined => {
  if (!awaitsConsent$.peek() || !(isConnected || hasReturned)) return undefined;
  awaitsConsent$.set(false);
  hasReturned = false;
  return isConnected ? 'given' : 'refused';
};
