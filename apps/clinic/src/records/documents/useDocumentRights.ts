import { useCallback } from 'react';
import { useAbilityChecker } from '#/library/permissions/abilityChecker';
import { patientDocumentAbilities, useIsOwnDoctor, useTreatmentDoctor } from '../treatments/treatmentAbilities';
import type { ExplorerDocument } from './ExplorerDocument';
import type { DocumentWriteAction } from './explorer/FileExplorer.types';

/**
 * What the user may do with a patient's documents, or with those of one treatment; nothing while the patient is
 * archived. Buttons check their rights themselves, but files that are dropped or pasted, and keys, pass no button.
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
    /** The first missing right, which a `ProtectedButton` then explains. */
    addAbility: missing ?? toAdd[0],
    canWrite,
  };
};
