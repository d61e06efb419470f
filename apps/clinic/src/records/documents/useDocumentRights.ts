import { useCallback } from 'react';
import { useAbilityChecker } from '#/library/permissions/abilityChecker';
import { patientDocumentAbilities, useIsOwnDoctor, useTreatmentDoctor } from '../treatments/treatmentAbilities';
import type { ExplorerDocument } from './ExplorerDocument';
import type { DocumentWriteAction } from './explorer/FileExplorer.types';

/**
 * What may be done with a patient's documents, or those of one treatment. Nothing, as long as the patient is archived:
 * what is dropped, pasted or typed passes no button that would say so.
 */
export const useDocumentRights = (treatmentId: string | undefined) => {
  const checker = useAbilityChecker();
  const isOwnDoctor = useIsOwnDoctor();
  const doctorId = useTreatmentDoctor(treatmentId);
  const toAdd = patientDocumentAbilities(treatmentId ? isOwnDoctor(doctorId) : null).upload;
  const missing = toAdd.find((ability) => !checker?.can(ability));
  const canWrite = useCallback(
    ({ treatment_id, treatment_assigned_member_id }: ExplorerDocument, action: DocumentWriteAction) =>
      patientDocumentAbilities(treatment_id ? isOwnDoctor(treatment_assigned_member_id) : null)[action].every(
        (ability) => checker?.can(ability),
      ),
    [checker, isOwnDoctor],
  );
  return {
    canAdd: missing === undefined,
    /** For a button that explains what is missing. */
    addAbility: missing ?? toAdd[0],
    canWrite,
  };
};
