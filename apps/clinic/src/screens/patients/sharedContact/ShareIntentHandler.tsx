/*
 * Decides when a shared contact may be shown. It needs a ready app, an organization and the
 * patients' screen; until then the contact is kept, and the user is led to that screen if
 * necessary. `resetShareIntent` forgets what was shared, both when the dialog closes and when
 * nothing readable came.
 */
import { useValue } from '@legendapp/state/react';
import { usePathname, useRouter } from 'expo-router';
import { useEffect } from 'react';
import { showAlert } from '#/device/alert';
import type { SharedItems } from '#/device/sharedItems';
import { authenticatedAppReady$ } from '#/library/startup/authenticatedAppReady';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { SingleContactImportDialog } from './SingleContactImportDialog';
import { useShareIntentHandler } from './useShareIntentHandler';

/** Offers to import a contact that another application has shared, in a dialog over the clinic's patients. */
export default function ShareIntentHandler({ shared }: { shared: SharedItems }) {
  const router = useRouter();
  const isAtPatients = usePathname().startsWith('/patients');
  const isReady = useValue(authenticatedAppReady$);
  const { organizationId } = useNullableOrganization();
  const { shareIntent, resetShareIntent } = useShareIntentHandler(shared);
  const { type } = shareIntent;
  const isWanted = isReady && Boolean(organizationId);

  useEffect(() => {
    // The contact isn't reset here, so it is still there when the path has changed and the dialog
    // can open.
    if (isWanted && type === 'contact' && !isAtPatients) router.navigate('/patients', { withAnchor: true });
  }, [isWanted, type, isAtPatients, router]);

  useEffect(() => {
    if (!isReady || type !== 'unreadable') return;
    // Reset along with the alert, so that the same share isn't reported again.
    resetShareIntent();
    showAlert('لم نجد جهة اتصال', 'لا يحوي ما وصل من التطبيق الآخر جهة اتصال يمكن قراءتها.');
  }, [isReady, type, resetShareIntent]);

  // Tests `shareIntent.type` itself, which lets TypeScript narrow the union and allow `contact`
  // below.
  if (!isWanted || !isAtPatients || shareIntent.type !== 'contact') return null;
  const { contact } = shareIntent;
  // The dialog begins anew in another clinic, which has other patients.
  return (
    <SingleContactImportDialog key={`${organizationId} ${contact.id}`} contact={contact} onClose={resetShareIntent} />
  );
}
