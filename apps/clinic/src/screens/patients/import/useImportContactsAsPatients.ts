/*
 * Gives the import screens one function that stores contacts and tells how it went. It checks the
 * permission, stores everything through `submitImportedPatients`, and turns success into a toast
 * and a tracked event, a failure into a log entry. Meanwhile the progress is kept in
 * `importProgress$`, outside of this hook, so other components can show it.
 */
import { showToast } from '#/components/toast';
import { useSystem } from '#/library/data/liveQueries';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useOrganizationCountry } from '#/library/locale/useOrganizationCountry';
import { createLogger } from '#/library/logging/createLogger';
import { useCan } from '#/library/permissions/useCan';
import { useTracking } from '#/library/tracking/useTracking';
import { useOrganization } from '#/library/user/organizationContext';
import { formatPatientCount } from '#/records/patients/formatPatientCount';
import { ADD_PATIENTS } from '#/records/patients/patientAbilities';
import { buildImportLabel } from './buildImportLabel';
import type { ContactImportKind, ImportedContact } from './ImportedContact';
import { importProgress$ } from './importProgress';
import { submitImportedPatients } from './submitImportedPatients';

const logger = createLogger('ContactImport');

/**
 * Makes patients of contacts. True when all of them are stored on this device, false when none is; it never rejects.
 */
export const useImportContactsAsPatients = (kind: ContactImportKind) => {
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  const defaultCountry = useOrganizationCountry();
  const locale = useLocale();
  const { trackEvent } = useTracking();
  const { ok: canAdd } = useCan(ADD_PATIENTS);

  return async (contacts: readonly ImportedContact[]): Promise<boolean> => {
    // Comes before the progress is set, so a refused import never shows any.
    if (!canAdd) return false;
    const count = contacts.length;
    const reportProgress = (done: number) => importProgress$.set({ count, done });
    // Puts the count and 0 in place before the label is built and any contact is read.
    reportProgress(0);
    try {
      // Within the `try`, so that a failure here also gives false and clears the progress.
      const label = buildImportLabel(kind, locale);
      await submitImportedPatients(db, contacts, { organizationId, defaultCountry, label, onProgress: reportProgress });
      // A toast, since the list may be filtered by now, or the user on another page.
      const text = `اكتمل الاستيراد: ${formatPatientCount(count, locale.numberFormatter.format)}`;
      showToast({ id: 'import', text, tone: 'success' });
      trackEvent(`patient:imported_${kind}`, { contactCount: count });
      return true;
    } catch (error) {
      logger.error('Failed to import contacts', error);
      return false;
    } finally {
      // Runs after success and failure alike: otherwise the progress of a finished import would
      // stay.
      importProgress$.set(null);
    }
  };
};
