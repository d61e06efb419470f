import { useRouter } from 'expo-router';
import UserRoundX from 'lucide-react-native/icons/user-round-x';
import { View } from 'react-native';
import { NonIdealState, stateIcon } from '../../../components/NonIdealState';

const icon = stateIcon(UserRoundX);

export function PatientNotFound({ onBackToList }: { onBackToList?: () => void }) {
  const router = useRouter();
  const goBack = onBackToList ?? (() => router.dismissTo('/patients'));
  return (
    <View className="flex-1 items-center justify-center bg-background-0 px-6">
      <NonIdealState
        testID="patient-not-found"
        icon={icon}
        title="لم نعثر على هذا المريض"
        subtitle="لا يوجد في العيادة المختارة مريض بهذا الرابط."
        action={{ label: 'العودة إلى المرضى', onPress: goBack }}
      />
    </View>
  );
}
