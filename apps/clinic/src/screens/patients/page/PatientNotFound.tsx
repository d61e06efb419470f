/*
 * Takes the place of a patient's page when no patient can be shown, with one button that leads
 * away: through `onBackToList` where it is given, otherwise to the route of the list. Until the
 * first sync is complete, a missing patient proves nothing, so the state of the sync is shown
 * instead of the verdict.
 */
import { useRouter } from 'expo-router';
import UserRoundX from 'lucide-react-native/icons/user-round-x';
import { View } from 'react-native';
import { FirstSyncState } from '#/components/lists/FirstSyncState';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { useSystemStatus } from '#/library/data/liveQueries';

const icon = stateIcon(UserRoundX);

export function PatientNotFound({ onBackToList }: { onBackToList?: () => void }) {
  const router = useRouter();
  const goBack = onBackToList ?? (() => router.dismissTo('/patients'));
  const action = { label: 'العودة إلى المرضى', onPress: goBack };
  const { isFirstSyncCompleted } = useSystemStatus();
  return (
    <View className="flex-1 items-center justify-center bg-background-0 px-6">
      {isFirstSyncCompleted ? (
        <NonIdealState
          testID="patient-not-found"
          icon={icon}
          title="لم نعثر على هذا المريض"
          subtitle="لا يوجد في العيادة المختارة مريض بهذا الرابط."
          action={action}
        />
      ) : (
        <FirstSyncState name="المريض" action={action} />
      )}
    </View>
  );
}
