/*
 * A button that opens a layer for choosing labels to filter by. The selection belongs to the
 * caller: the ids come in as `selectedIds`, and changes go out through `onChange`. The list of
 * labels is a lazy part, so a spinner or an error stays inside the layer while its title and
 * footer remain.
 */
import Tag from 'lucide-react-native/icons/tag';
import { ThemedSuspenseAndErrorBoundary } from '#/components/boundaries/ThemedSuspenseAndErrorBoundary';
import { IconButton } from '#/components/IconButton';
import { ResponsiveLayer } from '#/components/layers/ResponsiveLayer';
import { lazyContent } from '#/components/lazyPart';
import { ClearFilterButton } from '#/components/pills/ClearFilterButton';
import { Spinner } from '#/components/Spinner';
import { useIsTouch } from '#/components/viewport';
import { mergeClasses } from '#/utils/mergeClasses';

/**
 * Created once, outside the component: a new lazy component on each render would be mounted anew
 * each time.
 */
const PatientLabelChoices = lazyContent(() => import('./PatientLabelChoices'));

type Props = { selectedIds: readonly string[]; onChange: (labelIds: string[]) => void };

/** Narrows the list down to patients with one of the chosen labels. */
export function PatientLabelFilterDialog(props: Props) {
  const isTouch = useIsTouch();
  // An empty selection means no filter: the button loses its tint, and clearing, which sends an
  // empty list, is disabled.
  const isActive = props.selectedIds.length > 0;
  return (
    <ResponsiveLayer
      title="تصفية حسب الوسوم"
      isAnchored
      size="xs"
      placement="bottom right"
      testID="patient-label-filter"
      useScrollView={false}
      footer={<ClearFilterButton isDisabled={!isActive} onPress={() => props.onChange([])} />}
      trigger={(trigger) => (
        <IconButton
          {...trigger}
          icon={Tag}
          label="تصفية حسب الوسوم"
          testID="patient-label-filter-trigger"
          className={mergeClasses(!isTouch && 'size-9', isActive && 'bg-primary-100 web:hover:bg-primary-200')}
        />
      )}
    >
      <ThemedSuspenseAndErrorBoundary variant="compact" fallbackLoading={<Spinner />}>
        <PatientLabelChoices {...props} />
      </ThemedSuspenseAndErrorBoundary>
    </ResponsiveLayer>
  );
}
