import { useState } from 'react';
import { useAlert } from '#/components/alert/useConfirm';
import { useLazyLayer } from '#/components/layers/useLazyLayer';
import { useProtectedUiCopy } from '#/components/permissions/protectedUiCopy';
import { hideToast, showToast } from '#/components/toast';
import { createLogger } from '#/library/logging/createLogger';
import { useCan } from '#/library/permissions/useCan';
import { ADD_PATIENTS } from '#/records/patients/patientAbilities';
import { UserFacingError } from '#/utils/UserFacingError';
import { readContactsFile } from '../import/contactFiles/readContactsFile';
import { pickContactsFromDevice } from '../import/dialog/pickContactsFromDevice';
import type { ContactBatch, ContactImportKind } from '../import/ImportedContact';

const logger = createLogger('ImportContactsDialog');

const READING = { id: 'reading-contacts', text: 'نقرأ جهات الاتصال…', tone: 'waiting', durationMs: 600_000 } as const;

const EMPTY_FILE = {
  vcf: 'المطلوب ملف بصيغة VCF كما تصدّره جهات الاتصال في الهاتف.',
  csv: 'المطلوب ملف بصيغة CSV كما تصدّره «جهات اتصال Google». أي جدول آخر يُحفظ بصيغة XLSX ويُستورد من ملف Excel.',
};

/** Where an import stands: what was read, and which of its layers is open. */
export const usePatientImport = () => {
  const [batch, setBatch] = useState<ContactBatch & { kind: ContactImportKind }>();
  const dialog = useLazyLayer();
  const spreadsheet = useLazyLayer();
  const { ok: canAdd, reasons } = useCan(ADD_PATIENTS);
  const copy = useProtectedUiCopy();
  const alert = useAlert();
  const showMessage = (title: string, message: string) => alert(title, message, [{ text: 'حسناً' }]);

  const choose = (kind: ContactImportKind, read: ContactBatch) => {
    setBatch({ kind, ...read });
    dialog.open();
  };

  const importFile = async (kind: 'vcf' | 'csv') => {
    try {
      const read = await readContactsFile(kind, () => showToast(READING));
      if (!read) return;
      if (read.contacts.length + read.invalidContacts.length > 0) choose(kind, read);
      else showMessage('لا جهات اتصال في هذا الملف', EMPTY_FILE[kind]);
    } catch (error) {
      logger.error('Failed to read a contacts file', error);
      showMessage('تعذّرت قراءة الملف', 'قد يكون تالفًا. يرجى تصدير جهات الاتصال من جديد، ثم إعادة المحاولة.');
    } finally {
      hideToast(READING.id);
    }
  };

  const importFromDevice = async () => {
    try {
      const contacts = await pickContactsFromDevice();
      if (contacts.length > 0) choose('device', { contacts, invalidContacts: [] });
    } catch (error) {
      if (error instanceof UserFacingError) {
        return showMessage(error.message, 'يمكنك منحها من إعدادات الجهاز.');
      }
      logger.error('Failed to pick contacts', error);
      showMessage('تعذّرت قراءة جهات الاتصال', 'يرجى إعادة المحاولة.');
    }
  };

  const start = (kind: ContactImportKind) => {
    if (!canAdd) copy.alert(reasons, 'menu_item');
    else if (kind === 'xlsx') spreadsheet.open();
    else if (kind === 'device') void importFromDevice();
    else void importFile(kind);
  };

  return { batch, dialog, spreadsheet, choose, start };
};
