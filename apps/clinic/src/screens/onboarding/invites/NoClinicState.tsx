import { type Href, router } from 'expo-router';
import Building2 from 'lucide-react-native/icons/building-2';
import { View } from 'react-native';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { usePlatformPermissionChecker } from '#/library/permissions/platformPermissionChecker';
import { INVITED_START_LABEL } from '#/records/team/invitedStartLabel';

const WAYS_ON = 'لا ينتمي حسابك إلى أي عيادة الآن. يمكنك الانضمام إلى عيادة بدعوة أو برمز، أو إنشاء عيادة جديدة.';

const OPERATOR = 'لا ينتمي حسابك إلى أي عيادة، ويمكنك منه إدارة المنصّة.';

/** Goes back to the invitations if they are open beneath this page, as after an invitation's link. */
const showInvites = () => router.dismissTo('/invite');

const openFirstSteps = () => router.push('/get-started' as Href);

const openConsole = () => router.push('/settings/superadmin' as Href);

/**
 * For operators, and for users who have been through the first steps but work in no clinic any more. New users are led
 * to the first steps instead.
 */
export const NoClinicState = () => {
  const isOperator = usePlatformPermissionChecker() !== null;
  return (
    <View className="flex-1 items-center justify-center bg-background-0 px-6">
      <NonIdealState
        isPage
        testID="no-clinic"
        icon={stateIcon(Building2)}
        title="لا توجد عيادة"
        subtitle={isOperator ? OPERATOR : WAYS_ON}
        action={
          isOperator
            ? { label: 'إدارة المنصّة', testID: 'no-clinic-console', onPress: openConsole }
            : { label: INVITED_START_LABEL, testID: 'no-clinic-join', onPress: showInvites }
        }
        secondaryAction={{
          label: 'إنشاء عيادة جديدة',
          variant: 'outline',
          testID: 'no-clinic-create',
          onPress: openFirstSteps,
        }}
      />
    </View>
  );
};
