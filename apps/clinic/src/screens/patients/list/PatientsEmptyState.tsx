import Plus from 'lucide-react-native/icons/plus';
import UserRoundPlus from 'lucide-react-native/icons/user-round-plus';
import UserRoundSearch from 'lucide-react-native/icons/user-round-search';
import { View } from 'react-native';
import { NonIdealState, stateIcon, waitingIcon } from '../../../components/NonIdealState';
import { Spinner } from '../../../components/Spinner';
import { useCan } from '../../../library/permissions/useCan';
import { ADD_PATIENTS } from '../../../records/patients/patientAbilities';

type Props = {
  isLoading: boolean;
  /** Why the list could not be read. */
  error: unknown;
  onRetry: () => void;
  isSynced: boolean;
  /** Whether something narrows the list down. */
  isFiltered: boolean;
  searchTerm: string;
  onClearFilters: () => void;
  onAdd: () => void;
};

const noPatientIcon = stateIcon(UserRoundPlus);
const searchIcon = stateIcon(UserRoundSearch);
const SHORTEST_FULL_SEARCH = 3;

/** Says why there is no patient to see, and what to do about it. */
export function PatientsEmptyState(props: Props) {
  return (
    <View className="flex-1 items-center justify-center px-6 py-8">
      <Content {...props} />
    </View>
  );
}

function Content({ isLoading, error, onRetry, isSynced, isFiltered, searchTerm, onClearFilters, onAdd }: Props) {
  const { ok: canAdd } = useCan(ADD_PATIENTS);
  if (isLoading) return <Spinner size="large" />;
  if (error) {
    return (
      <NonIdealState
        icon={searchIcon}
        title="تعذّر عرض المرضى"
        subtitle="بياناتك محفوظة على هذا الجهاز."
        action={{ label: 'إعادة المحاولة', onPress: onRetry }}
      />
    );
  }
  if (!isSynced) {
    return (
      <NonIdealState
        icon={waitingIcon}
        title="نُحضّر بيانات المرضى"
        subtitle="نُزامن بيانات المرضى من السحابة للمرة الأولى. لحظة من فضلك..."
      />
    );
  }
  if (isFiltered && searchTerm && searchTerm.length < SHORTEST_FULL_SEARCH) {
    return <NonIdealState icon={searchIcon} title="تابِع الكتابة…" subtitle="اكتب ٣ أحرف على الأقل لبدء البحث" />;
  }
  if (isFiltered) {
    return (
      <NonIdealState
        icon={searchIcon}
        title="لا نتائج مطابقة"
        subtitle="أعد البحث بكلمات أو تصفية مختلفة"
        action={{ label: 'إزالة التصفية', variant: 'link', onPress: onClearFilters, testID: 'clear-patient-filters' }}
      />
    );
  }
  if (!canAdd) return <NonIdealState icon={noPatientIcon} title="لا مرضى لعرضهم بعد" />;
  return (
    <NonIdealState
      icon={noPatientIcon}
      title="لم تُضِف أي مريض بعدُ"
      subtitle="أضف مريضك الأوّل لبدء استخدام كورفيلان"
      action={{ label: 'إضافة مريض جديد', icon: Plus, onPress: onAdd, testID: 'add-first-patient' }}
    />
  );
}
