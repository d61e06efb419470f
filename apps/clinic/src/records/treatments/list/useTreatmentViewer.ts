import { useDeferredValue, useMemo } from 'react';
import { useSystemStatus } from '#/library/data/liveQueries';
import { usePatientListRights } from '#/records/patients/list/usePatientListRights';
import { useToothNumberingSystem } from '#/records/teeth/useToothNumberingSystem';
import { useVisiblePrices } from '../treatmentAbilities';
import type { TreatmentViewer } from './treatmentRows';

/** What lists of treatments can tell this member. */
export const useTreatmentViewer = (): TreatmentViewer => {
  const { bills } = usePatientListRights();
  const prices = useVisiblePrices();
  const toothNumbering = useToothNumberingSystem();
  // What was paid comes after the treatments: meanwhile they would all seem unpaid.
  const { isFirstSyncCompleted } = useSystemStatus();
  const viewer = useMemo(
    () => ({
      bills: isFirstSyncCompleted ? bills : { ...bills, own: false, others: false },
      prices,
      toothNumbering,
    }),
    [bills, prices, toothNumbering, isFirstSyncCompleted],
  );
  // Deferred, since another viewer means another query: the screen would suspend and hide, and a form that is open
  // above it would lose the focus.
  return useDeferredValue(viewer);
};

/** Whether bills may still arrive: it changes together with the viewer, by whom lists tell their rows. */
export const useAreBillsArriving = () => useDeferredValue(!useSystemStatus().isFirstSyncCompleted);
