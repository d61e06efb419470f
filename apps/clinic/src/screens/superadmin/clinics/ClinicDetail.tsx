import { useLocalSearchParams } from 'expo-router';
import { View } from 'react-native';
import { NonIdealState } from '#/components/NonIdealState';
import { usePlatformCan } from '#/library/permissions/platformPermissionChecker';
import { SuperadminScreen } from '../frame/SuperadminScreen';
import { superadminParents } from '../frame/superadminPaths';
import { useSuperadminRefresh } from '../frame/useSuperadminRefresh';
import { ClinicDetailContent } from './ClinicDetailContent';

const permission = { on: 'organizations', action: 'read' } as const;

/** One clinic: who looks after it, who works there, and what can be done about it. */
export function ClinicDetail() {
  const { orgId } = useLocalSearchParams<{ orgId: string }>();
  const can = usePlatformCan();
  return (
    <SuperadminScreen
      title="تفاصيل العيادة"
      back={superadminParents.clinics}
      allowed={can(permission)}
      permission={permission}
      refresh={useSuperadminRefresh()}
    >
      {orgId ? (
        // What was opened for one clinic must not go on with another.
        <ClinicDetailContent key={orgId} orgId={orgId} />
      ) : (
        <View className="flex-1 items-center justify-center p-6">
          <NonIdealState variant="compact" title="العيادة غير موجودة" />
        </View>
      )}
    </SuperadminScreen>
  );
}
