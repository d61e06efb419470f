/*
 * Fills the insights screen while the clinic has no patients, with a button that leads to the
 * patients section.
 */
import { useRouter } from 'expo-router';
import ChartNoAxesColumn from 'lucide-react-native/icons/chart-no-axes-column';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';

/**
 * Built once at module level, so every render passes the same icon.
 */
const icon = stateIcon(ChartNoAxesColumn);

/** What a new clinic sees in place of figures. */
export function EmptyStateNoPatients() {
  const router = useRouter();
  return (
    <NonIdealState
      icon={icon}
      title="لا مرضى بعدُ"
      subtitle="أضف مريضك الأوّل في قسم المرضى لتبدأ بمتابعة الإحصائيات والتقارير"
      action={{ label: 'إضافة مريض', onPress: () => router.navigate('/patients') }}
    />
  );
}
