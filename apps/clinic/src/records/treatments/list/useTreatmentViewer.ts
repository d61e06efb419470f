import { useDeferredValue, useMemo } from 'react';
import { useSystemStatus } from '#/library/data/liveQueries';
import { usePatientListRights } from '#/records/patients/list/usePatientListRights';
import { useToothNumberingSystem } from '#/records/teeth/useToothNumberingSystem';
import { useVisiblePrices } from '../treatmentAbilities';
import type { TreatmentViewer } from './treatmentRows';

/**
 * Whose treatments the user can see with all their payments. During the first sync, payments arrive after treatments,
 * which would all seem unpaid until then.
 */
export const useCompleteBills = () => {
  const { bills } = usePatientListRights();
  const { isFirstSyncCompleted } = useSystemStatus();
  return useMemo(
    () => (isFirstSyncCompleted ? bills : { ...bills, own: false, others: false }),
    [bills, isFirstSyncCompleted],
  );
};

/** What treatment lists can show to the user. */
export const useTreatmentViewer = (): TreatmentViewer => {
  const bills = useCompleteBills();
  const prices = useVisiblePrices();
  const toothNumbering = useToothNumberingSystem();
  const viewer = useMemo(() => ({ bills, prices, toothNumbering }), [bills, prices, toothNumbering]);
  // Deferred, because a new viewer makes a new query: otherwise, the screen would suspend and hide, and a form open
  // above it would lose the focus.
  return useDeferredValue(viewer);
};

/** Whether payments are still being synced. Deferred like the viewer, so that both change together. */
export const useAreBillsArriving = () => useDeferredValue(!useSystemStatus().isFirstSyncCompleted);
