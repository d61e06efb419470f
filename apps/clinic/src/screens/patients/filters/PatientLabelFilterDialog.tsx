import Tag from 'lucide-react-native/icons/tag';
import { Suspense } from 'react';
import { IconButton } from '../../../components/IconButton';
import { ResponsiveLayer } from '../../../components/layers/ResponsiveLayer';
import { lazyPart } from '../../../components/lazyPart';
import { Spinner } from '../../../components/Spinner';
import { useIsTouch } from '../../../components/viewport';
import { mergeClasses } from '../../../utils/mergeClasses';

const PatientLabelChoices = lazyPart(() => import('./PatientLabelChoices'));

type Props = { selectedLabelIds: readonly string[]; onSelectionChange: (labelIds: string[]) => void };

/** Narrows the list down to patients with one of the chosen labels. */
export function PatientLabelFilterDialog(props: Props) {
  const isTouch = useIsTouch();
  const isActive = props.selectedLabelIds.length > 0;
  return (
    <ResponsiveLayer
      title="تصفية حسب الوسوم"
      isAnchored
      size="xs"
      placement="bottom right"
      testID="patient-label-filter"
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
      <Suspense fallback={<Spinner />}>
        <PatientLabelChoices {...props} />
      </Suspense>
    </ResponsiveLayer>
  );
}
