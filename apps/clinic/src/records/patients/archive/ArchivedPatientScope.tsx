import type { ReadOnlyScope } from '@quorvelane/domain/permissions';
import { createContext, type ReactNode, useContext, useMemo } from 'react';
import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
import { AbilityReadOnlyScope } from '#/library/permissions/abilityChecker';
import { type ArchivedPatientTarget, createBuildArchivedPatientQuery } from './createBuildArchivedPatientQuery';

/** "pending" until it is known. It counts as archived, so that a quick press can't change anything. */
export type ArchivedPatientStatus = 'active' | 'archived' | 'pending';

const READ_ONLY: ReadOnlyScope = {
  code: 'patient_archived',
  exempt: [
    { on: 'patients', action: 'archive' },
    { on: 'own_appointments', action: 'cancel_or_restore' },
    { on: 'non_own_appointments', action: 'cancel_or_restore' },
    { on: 'own_appointments', action: 'delete' },
    { on: 'non_own_appointments', action: 'delete' },
  ],
};

const StatusContext = createContext<ArchivedPatientStatus>('active');

export const useArchivedPatientStatus = () => useContext(StatusContext);
export const useIsPatientArchived = () => useArchivedPatientStatus() !== 'active';

type ViewProps = { isArchived?: ArchivedPatientStatus | boolean; children: ReactNode };

/** Makes everything within read-only for an archived patient. For callers that know the status already. */
export function ArchivedPatientScopeView({ isArchived = false, children }: ViewProps) {
  const status = typeof isArchived === 'string' ? isArchived : isArchived ? 'archived' : 'active';
  return (
    <StatusContext.Provider value={status}>
      <AbilityReadOnlyScope scope={status === 'active' ? null : READ_ONLY}>{children}</AbilityReadOnlyScope>
    </StatusContext.Provider>
  );
}

type ScopeProps = ArchivedPatientTarget & {
  /**
   * For forms: fields are editable while the status is pending, because phones show no keyboard for a field that is
   * read-only when it gets the focus.
   */
  isForm?: boolean;
  children: ReactNode;
};

/**
 * Around every screen of one patient or of one of the patient's treatments: while the patient is archived, nothing
 * can be changed but the archiving itself, and appointments can still be cancelled and deleted.
 */
export function ArchivedPatientScope({ isForm = false, children, ...target }: ScopeProps) {
  const isPatient = 'patientId' in target;
  const id = isPatient ? target.patientId : target.treatmentId;
  const build = useMemo(
    () => (id ? createBuildArchivedPatientQuery(isPatient ? { patientId: id } : { treatmentId: id }) : skipToken),
    [isPatient, id],
  );
  const { data } = useLiveQuery(build, 'patient:archived');
  const whilePending = isForm ? 'active' : 'pending';
  const status = !id ? 'active' : !data ? whilePending : data[0]?.archived_at ? 'archived' : 'active';
  return <ArchivedPatientScopeView isArchived={status}>{children}</ArchivedPatientScopeView>;
}
