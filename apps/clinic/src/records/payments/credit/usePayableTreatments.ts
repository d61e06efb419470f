import { useMemo } from 'react';
import { useDatabaseList } from '#/library/lists/paging/useDatabaseList';
import { useTreatmentViewer } from '#/records/treatments/list/useTreatmentViewer';
import { createBuildPayableTreatmentsQuery, type PayableTreatmentsSort } from './createBuildPayableTreatmentsQuery';

type Options = {
  patientProfileId: string | null | undefined;
  organizationId: string;
  /** Listed even if nothing is left to pay for it. */
  treatmentId?: string | null;
  /** Added to the list's cache key. */
  key?: readonly unknown[];
  sortBy?: PayableTreatmentsSort;
  /** Only treatments in this currency. */
  currency?: string | null;
  /** Treatments in this currency come first. */
  preferredCurrency?: string | null;
};

const described = ({ treatment_type_name }: { treatment_type_name: string | null }) => ({
  textValue: treatment_type_name ?? '',
});

/**
 * A patient's treatments for which something is left to pay, page by page. A caller that spreads money over all of them
 * must load every page, and save only once the list `isComplete`.
 */
export const usePayableTreatments = ({
  patientProfileId,
  organizationId,
  treatmentId,
  key = [],
  sortBy = 'treatments.created_at',
  currency,
  preferredCurrency,
}: Options) => {
  const viewer = useTreatmentViewer();
  const given = [organizationId, currency, preferredCurrency, patientProfileId, treatmentId, sortBy] as const;
  const list = useDatabaseList({
    name: 'payable-treatments',
    key: ['treatments', ...given, ...key, viewer],
    skipCount: true,
    buildQuery: createBuildPayableTreatmentsQuery(
      organizationId,
      currency,
      patientProfileId,
      treatmentId,
      sortBy,
      preferredCurrency,
      viewer,
    ),
    getTextValueWithExtraPropsForItem: described,
  });
  // Until its first page has loaded, the list still shows the previous one, which may be another patient's.
  const items = useMemo(
    () => list.items.filter(({ patient_profile_id }) => patient_profile_id === patientProfileId),
    [list.items, patientProfileId],
  );
  return { ...list, items, isComplete: list.loadingState === 'idle' && !list.hasMore && !list.error };
};

export type PayableTreatment = ReturnType<typeof usePayableTreatments>['items'][number];
