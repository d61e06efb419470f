/*
 * Explains an empty list of treatments and offers the step that helps. The sync status, the
 * filters and the member's rights are checked in this order, and the first one that applies
 * decides the message, so that a list isn't called empty while its data may still be arriving.
 * Adding is offered where the member has the right to; with filters on, clearing them is offered
 * instead.
 */
import ClipboardPlus from 'lucide-react-native/icons/clipboard-plus';
import ClipboardX from 'lucide-react-native/icons/clipboard-x';
import Plus from 'lucide-react-native/icons/plus';
import { View } from 'react-native';
import { FirstSyncState } from '#/components/lists/FirstSyncState';
import { NothingFound } from '#/components/lists/NoRows';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { useSystemStatus } from '#/library/data/liveQueries';
import { useCan } from '#/library/permissions/useCan';
import { useReadsOnlyOwn } from '#/records/team/OnlyOwnNote';
import { ADD_TREATMENTS } from '#/records/treatments/treatmentAbilities';

/**
 * Made once outside the component, so that the icons keep their identity between renders.
 */
const noTreatmentIcon = stateIcon(ClipboardPlus);
const nothingFoundIcon = stateIcon(ClipboardX);

type Props = {
  /** Whether filters or a search may hide the patient's treatments. */
  isFiltered: boolean;
  onClearFilters: () => void;
  onAdd: () => void;
};

/** Says why the list is empty: the patient has no treatments, they aren't synced yet, or the filters exclude them. */
export const NoTreatments = (props: Props) => (
  <View className="items-center px-6 py-8">
    <Content {...props} />
  </View>
);

function Content({ isFiltered, onClearFilters, onAdd }: Props) {
  const { isFirstSyncCompleted } = useSystemStatus();
  const { ok: canAdd } = useCan(ADD_TREATMENTS);
  const readsOnlyOwn = useReadsOnlyOwn('treatments');
  // Shared by the states that offer adding, so they have the same label and test id.
  const addFirst = { label: 'إضافة معالجة جديدة', icon: Plus, onPress: onAdd, testID: 'add-first-treatment' };
  // Must come first: before the first sync is completed, neither the filters nor the patient can
  // be blamed for missing rows. With filters on, adding isn't offered here either.
  if (!isFirstSyncCompleted) {
    return <FirstSyncState variant="compact" name="المعالجات" action={canAdd && !isFiltered ? addFirst : undefined} />;
  }
  if (isFiltered) {
    return (
      <NothingFound
        variant="compact"
        icon={nothingFoundIcon}
        onClearFilters={onClearFilters}
        clearTestID="clear-treatment-filters"
      />
    );
  }
  // This member can't see colleagues' treatments, so the text speaks of the member's own and
  // doesn't claim that the patient has none.
  if (readsOnlyOwn) {
    return (
      <NonIdealState
        variant="compact"
        icon={noTreatmentIcon}
        title="لا معالجات لك مع هذا المريض"
        subtitle="معالجات الزملاء، إن وُجدت، لا تظهر لك."
        action={canAdd ? addFirst : undefined}
      />
    );
  }
  // Without the right to add, the neutral title stands alone. Below this line adding is permitted,
  // so the action needs no further check.
  if (!canAdd) return <NonIdealState variant="compact" icon={noTreatmentIcon} title="لا معالجات لعرضها" />;
  return (
    <NonIdealState
      variant="compact"
      icon={noTreatmentIcon}
      title="لا معالجات لهذا المريض"
      subtitle="سجّل معالجات مرضاك بانتظام لأقصى استفادة من كورفيلان"
      action={addFirst}
    />
  );
}
