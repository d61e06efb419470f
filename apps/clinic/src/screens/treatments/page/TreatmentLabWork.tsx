/*
 * Shows the lab work of the treatment held in the page's context, kept up to date by a live query.
 * Adding and editing are not handled here: the list calls the handles shared by the page's
 * actions. Whether the list may be edited depends on the member's abilities, which differ for the
 * treatment's own doctor.
 */
import { useMemo } from 'react';
import { View } from 'react-native';
import { PageList } from '#/components/lists/PageList';
import { useLiveSuspenseQuery } from '#/library/data/liveQueries';
import { useCanAll } from '#/library/permissions/useCan';
import { createBuildTreatmentLabWorkQuery } from '#/records/labs/labWorkQueries';
import { TreatmentLabWorkList } from '#/records/labs/TreatmentLabWorkList';
import { labWorkAbilities } from '#/records/treatments/treatmentAbilities';
import { usePageTreatment } from './pageTreatment';
import { useTreatmentActionHandles } from './TreatmentActionHandles';

/** What labs make for the page's treatment. */
export function TreatmentLabWork() {
  const { id, isOwn } = usePageTreatment();
  // Memoized by id so that a render does not hand the live query a new builder while the treatment
  // stays the same.
  const build = useMemo(() => createBuildTreatmentLabWorkQuery(id), [id]);
  const { data } = useLiveSuspenseQuery(build, 'treatment:lab-work');
  // All the edit abilities must be granted; a single missing one makes the list read-only.
  const canEdit = useCanAll(labWorkAbilities(isOwn).edit).ok;
  const { labWork, editLabWork } = useTreatmentActionHandles();
  return (
    <PageList
      // The whole list is a single row: a treatment has only a few items.
      rows={[data]}
      keyOf={() => id}
      placeKey={`treatment-lab-work:${id}`}
      renderItem={({ item }) => (
        <View className="px-edge py-3">
          <TreatmentLabWorkList
            treatmentId={id}
            isOwnTreatment={isOwn}
            canEditTreatment={canEdit}
            isExpanded
            onEdit={editLabWork}
            onAdd={labWork.open}
            rows={item}
          />
        </View>
      )}
    />
  );
}
