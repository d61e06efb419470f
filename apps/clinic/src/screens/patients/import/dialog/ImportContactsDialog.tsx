import { useMemo } from 'react';
import { FORM_ERROR, type FormValues } from '../../../../components/forms/fieldKit/EnhancedForm';
import { FormLayer } from '../../../../components/forms/fieldKit/FormLayer';
import type { ContactBatch, ImportedContact } from '../ImportedContact';
import { ImportContent } from './ImportContent';
import { ImportFooter } from './ImportFooter';
import { TICKS, type Ticks } from './ticks';

type Props = ContactBatch & {
  isOpen: boolean;
  onClose: () => void;
  /** False when nothing was imported: the dialog stays as it is, and says so. */
  onImport: (contacts: readonly ImportedContact[]) => Promise<boolean>;
  /** Whether all contacts are ticked at first. */
  defaultIsSelected?: boolean;
};

const needOne = ({ [TICKS]: ticks }: FormValues) =>
  (ticks as Ticks).includes(true) ? {} : { [FORM_ERROR]: 'يجب اختيار جهة اتصال واحدة على الأقل' };

/** What was read of a source, for the user to choose from before any of it is stored. */
const ImportContactsDialog = ({
  contacts,
  invalidContacts,
  isOpen,
  onClose,
  onImport,
  defaultIsSelected = false,
}: Props) => {
  const initialValues = useMemo(
    () => ({ [TICKS]: contacts.map(() => defaultIsSelected) }),
    [contacts, defaultIsSelected],
  );
  const submit = async ({ [TICKS]: ticks }: FormValues) => {
    const isImported = await onImport(contacts.filter((_, index) => ticks[index]));
    return isImported ? undefined : { [FORM_ERROR]: 'لم تُستورد أي جهة اتصال. بقي اختيارك كما هو، أعد المحاولة.' };
  };
  return (
    <FormLayer
      title="استيراد جهات الاتصال"
      size="lg"
      useScrollView={false}
      nativeMinHeightShare={0.7}
      testID="import-contacts"
      isOpen={isOpen}
      onClose={onClose}
      wrapperProps={{ initialValues, validate: needOne, onSubmit: submit }}
      footer={<ImportFooter onClose={onClose} />}
    >
      <ImportContent contacts={contacts} invalidContacts={invalidContacts} />
    </FormLayer>
  );
};
export default ImportContactsDialog;
