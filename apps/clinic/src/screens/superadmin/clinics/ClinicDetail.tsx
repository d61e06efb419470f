import { useLocalSearchParams } from 'expo-router';
import { View } from 'react-native';
import { NonIdealState } from '#/components/NonIdealState';
import { usePlatformCan } from '#/library/permissions/platformPermissionChecker';
import { SuperadminScreen } from '../frame/SuperadminScreen';
import { superadminParents } from '../frame/superadminPaths';
import { useSuperadminRefresh } from '../frame/useSuperadminRefresh';
import { ClinicDetailContent } from './ClinicDetailContent';

const permission = { on: 'organizations', action: 'read' } as const;

/** One clinic: its operators, its members, and what can be done about it. */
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
        // The key resets the page's state when another clinic is opened.
        <ClinicDetailContent key={orgId} orgId={orgId} />
      ) : (
        <View className="flex-1 items-center justify-center p-6">
          <NonIdealState variant="compact" title="العيادة غير موجودة" />
        </View>
      )}
    </SuperadminScreen>
  );
}
