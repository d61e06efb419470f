import { openTabStore } from '#/device/keyValue';
import { trpc } from '#/library/api/trpc';
import { env$ } from '#/library/environment/environment';
import { withStepUp } from '#/library/session/stepUp';
import { persistedDevice$ } from '#/library/storage/persisted';
import { openUrl } from './openUrl';

/** True from opening Google's consent page until its result is shown. Stored, as browsers unload this page for it. */
const awaitsConsent$ = persistedDevice$('awaitsDriveConsent', false, openTabStore);
/** Whether the consent page was opened before this start of the application: then the user has come back from it. */
let hasReturned = awaitsConsent$.peek();

/** Opens Google's consent page, where a person allows the clinic's backups to be written to their Drive. */
export const connectGoogleDrive = async (organizationId: string): Promise<void> => {
  const redirectUrl = `${env$.peek().appBaseUrl}/settings/backups`;
  const { url } = await withStepUp(
    () => trpc.scheduledExport.getConnectUrl.query({ redirectUrl, organizationId }),
    'لربط Google Drive بالنسخ الاحتياطي',
  );
  awaitsConsent$.set(true);
  await openUrl(url);
};

/** The result of the consent page, once; undefined if none was opened, or while a phone's browser still shows it. */
export const takeConsentResult = (isConnected: boolean): 'given' | 'refused' | undefined => {
  if (!awaitsConsent$.peek() || !(isConnected || hasReturned)) return undefined;
  awaitsConsent$.set(false);
  hasReturned = false;
  return isConnected ? 'given' : 'refused';
};
