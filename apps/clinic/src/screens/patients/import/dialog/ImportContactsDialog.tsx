/*
 * Holds the import dialog's form, whose single value is an array of ticks, one for each contact in
 * the same order. The content and the footer read and change that array through the form, not
 * through props. On submit the ticks are turned back into contacts by position and given to
 * onImport. When nothing was imported, the failure is told in the form while the dialog is open,
 * and in a separate confirmation once it is closed.
 */
import { useEffect, useMemo, useRef } from 'react';
import { FORM_ERROR, type FormValues } from '#/components/forms/fieldKit/EnhancedForm';
import { FormLayer } from '#/components/forms/fieldKit/FormLayer';
import { confirmAsync } from '#/library/confirmAsync';
import { useLocale } from '#/library/locale/LocaleProvider';
import type { ContactBatch, Duplicate, ImportedContact } from '../ImportedContact';
import { ImportContent } from './ImportContent';
import { ImportFooter } from './ImportFooter';
import { TICKS, type Ticks } from './ticks';

type Props = ContactBatch & {
  /** Contacts who are probably no new patients, by their ids. They are not ticked at first. */
  duplicates?: ReadonlyMap<string, Duplicate>;
  isOpen: boolean;
  onClose: () => void;
  /** Resolves to false when nothing was imported. The import continues when the dialog is closed. */
  onImport: (contacts: readonly ImportedContact[]) => Promise<boolean>;
  /** Whether all others are ticked at first. */
  defaultIsSelected?: boolean;
};

/**
 * Shared, because a new Map as the default would differ at every render and make the memoised
 * initial values be built anew.
 */
const NO_DUPLICATES: ReadonlyMap<string, Duplicate> = new Map();

const NOTHING_IMPORTED = 'لم تُستورد أي جهة اتصال';

const needOne = ({ [TICKS]: ticks }: FormValues) =>
  (ticks as Ticks).includes(true) ? {} : { [FORM_ERROR]: 'يجب اختيار جهة اتصال واحدة على الأقل' };

/** Lets the user choose which of the contacts that were read are imported. */
const ImportContactsDialog = ({
  contacts,
  invalidContacts,
  duplicates = NO_DUPLICATES,
  isOpen,
  onClose,
  onImport,
  defaultIsSelected = false,
}: Props) => {
  const { numberFormatter } = useLocale();
  // The tick at an index belongs to the contact at that index. With defaultIsSelected, contacts a,
  // b and c of which b is a duplicate give [true, false, true]; without it all are false.
  const initialValues = useMemo(
    () => ({ [TICKS]: contacts.map(({ id }) => defaultIsSelected && !duplicates.has(id)) }),
    [contacts, duplicates, defaultIsSelected],
  );
  // A ref, since submit runs on across renders and would otherwise see only the isOpen of the
  // render in which it began.
  const isInSight = useRef(false);
  useEffect(() => {
    isInSight.current = isOpen;
    return () => {
      isInSight.current = false;
    };
  }, [isOpen]);

  const submit = async ({ [TICKS]: ticks }: FormValues) => {
    const chosen = contacts.filter((_, index) => ticks[index]);
    // Each round hands over the same contacts, until they are imported, the error goes to the open
    // form or the user gives up.
    while (!(await onImport(chosen))) {
      if (isInSight.current) return { [FORM_ERROR]: `${NOTHING_IMPORTED}. بقي اختيارك كما هو، ويمكن إعادة المحاولة.` };
      const isWanted = await confirmAsync({
        title: NOTHING_IMPORTED,
        message: `تعذّر حفظ ما اخترته (${numberFormatter.format(chosen.length)}) على هذا الجهاز.`,
        confirmLabel: 'إعادة المحاولة',
        cancelLabel: 'التخلي عنه',
        isPlain: true,
      });
      // Without an error the form takes the submission as finished, also when the user has let the
      // choice go.
      if (!isWanted) return undefined;
    }
    return undefined;
  };
  return (
    <FormLayer
      title="استيراد جهات الاتصال"
      size="lg"
      useScrollView={false}
      nativeMinHeightShare={0.7}
      canCloseWhileSaving
      testID="import-contacts"
      isOpen={isOpen}
      onClose={onClose}
      wrapperProps={{ initialValues, validate: needOne, onSubmit: submit }}
      footer={<ImportFooter onClose={onClose} />}
    >
      <ImportContent {...{ contacts, invalidContacts, duplicates }} />
    </FormLayer>
  );
};
export default ImportContactsDialog;
