import ClipboardPlus from 'lucide-react-native/icons/clipboard-plus';
import Plus from 'lucide-react-native/icons/plus';
import { View } from 'react-native';
import { NonIdealState, stateIcon, waitingIcon } from '../../../../components/NonIdealState';
import { useSystemStatus } from '../../../../library/data/liveQueries';

const noTreatmentIcon = stateIcon(ClipboardPlus);

type Props = { canAdd: boolean; onAdd: () => void };

/** Stands for the treatments of a patient who has none, or whose treatments are still to come. */
export function NoTreatments({ canAdd, onAdd }: Props) {
  const { isFirstSyncCompleted } = useSystemStatus();
  const addFirst = { label: 'إضافة معالجة جديدة', icon: Plus, onPress: onAdd, testID: 'add-first-treatment' };
  return (
    <View className="items-center px-6 py-8">
      {!isFirstSyncCompleted ? (
        <NonIdealState
          variant="compact"
          icon={waitingIcon}
          title="نُحضّر المعالجات"
          subtitle="نُزامن بيانات العيادة من السحابة للمرة الأولى. لحظة من فضلك..."
          action={canAdd ? addFirst : undefined}
        />
      ) : canAdd ? (
        <NonIdealState
          variant="compact"
          icon={noTreatmentIcon}
          title="لا معالجات لهذا المريض"
          subtitle="سجّل معالجات مرضاك بانتظام لأقصى استفادة من كورفيلان"
          action={addFirst}
        />
      ) : (
        <NonIdealState variant="compact" icon={noTreatmentIcon} title="لا معالجات لعرضها" />
      )}
    </View>
  );
}
