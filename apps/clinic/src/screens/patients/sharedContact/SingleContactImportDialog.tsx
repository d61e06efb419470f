import { normalizePhoneNumbersToE164 } from '@quorvelane/phone/phoneNumbers';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { FORM_ERROR } from '#/components/forms/fieldKit/EnhancedForm';
import { FormLayer } from '#/components/forms/fieldKit/FormLayer';
import { useSystem, useSystemStatus } from '#/library/data/liveQueries';
import { explainFailure } from '#/library/explainFailure';
import { useOrganizationCountry } from '#/library/locale/useOrganizationCountry';
import { createLogger } from '#/library/logging/createLogger';
import { useCan } from '#/library/permissions/useCan';
import { useTracking } from '#/library/tracking/useTracking';
import { useOrganization } from '#/library/user/organizationContext';
import { ADD_PATIENTS } from '#/records/patients/patientAbilities';
import type { SharedContact } from '../import/contactFiles/parseVCardString';
import { findMatchingPatients } from './findMatchingPatients';
import { ImportDialogContent } from './ImportDialogContent';
import { ImportDialogFooter } from './ImportDialogFooter';
import { IMPORT_NEW, mergeWith, submitContactImport } from './submitContactImport';

const logger = createLogger('ShareIntent');

/** The patients who have one of the contact's numbers; undefined until they are known. */
const useMatchingPatients = (contact: SharedContact, country: string) => {
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  // During the first sync, the contact's patient may not have arrived yet, and would be added a second time.
  const { isFirstSyncCompleted: enabled } = useSystemStatus();
  const { data, refetch } = useQuery({
    enabled,
    queryKey: ['matchingPatients', organizationId, contact.id, country],
    queryFn: () => {
      // Searches for the numbers also as they would be stored: a line may hold two, and short ones need their calling
      // code.
      const phoneNumbers = [...contact.phoneNumbers, ...normalizePhoneNumbersToE164(contact.phoneNumbers, country)];
      return findMatchingPatients(db, { ...contact, phoneNumbers }, organizationId).catch((error) => {
        logger.error('Failed to find matching patients', error);
        return [];
      });
    },
    staleTime: Number.POSITIVE_INFINITY,
    gcTime: 0,
    networkMode: 'always',
  });
  return { matches: data, findAgain: refetch };
};

type Props = { contact: SharedContact; onClose: () => void };

/** Adds a contact as a new patient, or merges it into a patient who has its number. */
export function SingleContactImportDialog({ contact, onClose }: Props) {
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  const defaultCountry = useOrganizationCountry();
  const { trackEvent } = useTracking();
  const { ok: mayAdd } = useCan(ADD_PATIENTS);
  const { ok: mayEdit } = useCan({ on: 'patients', action: 'edit' });
  const { matches, findAgain } = useMatchingPatients(contact, defaultCountry);
  const [chosen, setChosen] = useState<string>();

  const [firstMatch] = matches ?? [];
  const action = chosen ?? (firstMatch && (mayEdit || !mayAdd) ? mergeWith(firstMatch.id) : IMPORT_NEW);
  const isNew = action === IMPORT_NEW;
  const isOffered = isNew || matches?.some(({ id }) => action === mergeWith(id));
  const isAllowed = matches !== undefined && isOffered === true && (isNew ? mayAdd : mayEdit);

  const importContact = async () => {
    if (!isAllowed) return undefined;
    try {
      const { patientId } = await submitContactImport(db, { action, contact, organizationId, defaultCountry });
      trackEvent('patient:imported_from_share', { patientId, isNew });
    } catch (error) {
      logger.error('A shared contact was not imported', error);
      // The chosen patient may be gone. The choice is kept, so that the contact isn't merged into somebody else.
      setChosen(action);
      const { data: left = [] } = await findAgain();
      const isGone = !isNew && !left.some(({ id }) => action === mergeWith(id));
      return {
        [FORM_ERROR]: isGone
          ? 'لم يعد هذا المريض بين مرضى العيادة. لم يُستورد شيء، ويمكن الاختيار من جديد.'
          : explainFailure(error, 'لم تُستورد جهة الاتصال'),
      };
    }
    onClose();
    return undefined;
  };

  return (
    <FormLayer
      isOpen
      title="استيراد جهة اتصال"
      testID="contact-import"
      onClose={onClose}
      wrapperProps={{ onSubmit: importContact }}
      footer={<ImportDialogFooter isNew={isNew} isAllowed={isAllowed} />}
    >
      <ImportDialogContent
        contact={contact}
        matches={matches}
        action={action}
        onChoose={setChosen}
        mayAdd={mayAdd}
        mayEdit={mayEdit}
      />
    </FormLayer>
  );
}
