/*
 * Takes an import from the chosen kind to the dialog that shows what was read. `start` checks the
 * permission and sends each kind its way: spreadsheets open a layer of their own, files and the
 * device's contacts are read here. What was read goes through `choose`, which looks for
 * duplicates, stores the batch and opens the dialog. `choose` is also returned, for contacts read
 * outside this hook.
 */
import { useState } from 'react';
import { useAlert } from '#/components/alert/useConfirm';
import { useLazyLayer } from '#/components/layers/useLazyLayer';
import { useProtectedUiCopy } from '#/components/permissions/protectedUiCopy';
import { hideToast, showToast } from '#/components/toast';
import { useSystem } from '#/library/data/liveQueries';
import { useOrganizationCountry } from '#/library/locale/useOrganizationCountry';
import { createLogger } from '#/library/logging/createLogger';
import { useCan } from '#/library/permissions/useCan';
import { useOrganization } from '#/library/user/organizationContext';
import { ADD_PATIENTS } from '#/records/patients/patientAbilities';
import { UserFacingError } from '#/utils/UserFacingError';
import { readContactsFile } from '../import/contactFiles/readContactsFile';
import { pickContactsFromDevice } from '../import/dialog/pickContactsFromDevice';
import { findDuplicates } from '../import/findDuplicates';
import type { ContactBatch, ContactImportKind, Duplicate } from '../import/ImportedContact';

const logger = createLogger('ImportContactsDialog');

/**
 * The ten minutes are only an upper limit: `importFile` hides the toast by its id as soon as it
 * ends.
 */
const READING = { id: 'reading-contacts', text: 'نقرأ جهات الاتصال…', tone: 'waiting', durationMs: 600_000 } as const;

const EMPTY_FILE = {
  vcf: 'المطلوب ملف بصيغة VCF كما تصدّره جهات الاتصال في الهاتف.',
  csv: 'المطلوب ملف بصيغة CSV كما تصدّره «جهات اتصال Google». أي جدول آخر يُحفظ بصيغة XLSX ويُستورد من ملف Excel.',
};

type Batch = ContactBatch & { kind: ContactImportKind; duplicates: ReadonlyMap<string, Duplicate> };

/** Where an import stands: what was read, and which of its layers is open. */
export const usePatientImport = () => {
  const [batch, setBatch] = useState<Batch>();
  const dialog = useLazyLayer();
  const spreadsheet = useLazyLayer();
  const { ok: canAdd, reasons } = useCan(ADD_PATIENTS);
  const copy = useProtectedUiCopy();
  const alert = useAlert();
  const showMessage = (title: string, message: string) => alert(title, message, [{ text: 'حسناً' }]);

  const { db } = useSystem();
  const { organizationId } = useOrganization();
  const defaultCountry = useOrganizationCountry();
  const choose = async (kind: ContactImportKind, read: ContactBatch) => {
    // Awaited before anything changes, so the dialog opens with its duplicates already known. If
    // the search fails, the earlier batch and the open layers stay as they were.
    const duplicates = await findDuplicates(db, read.contacts, { organizationId, defaultCountry });
    setBatch({ kind, ...read, duplicates });
    spreadsheet.close();
    dialog.open();
  };

  const importFile = async (kind: 'vcf' | 'csv') => {
    try {
      // The toast is passed as a callback, so the reader decides when it appears.
      const read = await readContactsFile(kind, () => showToast(READING));
      // Without a result there is nothing to tell the user, and the import ends quietly.
      if (!read) return;
      // Invalid contacts count too: a file with 0 valid and 3 invalid ones still opens the dialog.
      // Awaiting `choose` keeps the toast up during the search for duplicates and brings its
      // errors to the catch below.
      if (read.contacts.length + read.invalidContacts.length > 0) await choose(kind, read);
      else showMessage('لا جهات اتصال في هذا الملف', EMPTY_FILE[kind]);
    } catch (error) {
      logger.error('Failed to read a contacts file', error);
      showMessage('تعذّرت قراءة الملف', 'قد يكون تالفًا. يرجى تصدير جهات الاتصال من جديد، ثم إعادة المحاولة.');
    } finally {
      // Runs on every way out, the early return included; otherwise the toast would stay for its
      // ten minutes.
      hideToast(READING.id);
    }
  };

  const importFromDevice = async () => {
    try {
      const contacts = await pickContactsFromDevice();
      // An empty choice does nothing, without a message.
      if (contacts.length > 0) await choose('device', { contacts, invalidContacts: [] });
    } catch (error) {
      // Such an error carries words meant for the user, so its message becomes the title and it
      // isn't logged. Other errors are logged and get a general text.
      if (error instanceof UserFacingError) {
        return showMessage(error.message, 'يمكنك منحها من إعدادات الجهاز.');
      }
      logger.error('Failed to pick contacts', error);
      showMessage('تعذّرت قراءة جهات الاتصال', 'يرجى إعادة المحاولة.');
    }
  };

  // Without the permission, the reasons are shown and nothing is opened or read. The two importers
  // catch their own errors, so their promises can be left unawaited.
  const start = (kind: ContactImportKind) => {
    if (!canAdd) copy.alert(reasons, 'menu_item');
    else if (kind === 'xlsx') spreadsheet.open();
    else if (kind === 'device') void importFromDevice();
    else void importFile(kind);
  };

  return { batch, dialog, spreadsheet, choose, start };
};
