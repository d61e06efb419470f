import { useRouter } from 'expo-router';
import SearchX from 'lucide-react-native/icons/search-x';
import { View } from 'react-native';
import { FirstSyncState } from '#/components/lists/FirstSyncState';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { useSystemStatus } from '#/library/data/liveQueries';

const icon = stateIcon(SearchX);

/** Replaces the page of a lab or member whom the clinic doesn't have, or no longer. `name` says which of them. */
export function AccountNotFound({ name }: { name: string }) {
  const router = useRouter();
  const action = { label: 'العودة إلى المعاملات المالية', onPress: () => router.dismissTo('/transactions') };
  const { isFirstSyncCompleted } = useSystemStatus();
  return (
    <View className="flex-1 items-center justify-center px-6">
      {isFirstSyncCompleted ? (
        <NonIdealState
          icon={icon}
          title={`لم نعثر على هذا ${name}`}
          subtitle="قد يكون حُذف، أو أنه لا يخصّ العيادة المختارة."
          action={action}
        />
      ) : (
        <FirstSyncState name="الحساب" action={action} />
      )}
    </View>
  );
}
