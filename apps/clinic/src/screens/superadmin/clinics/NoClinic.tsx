import Hospital from 'lucide-react-native/icons/hospital';
import { View } from 'react-native';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { usePlatformCan } from '#/library/permissions/platformPermissionChecker';

const icon = stateIcon(Hospital);

/** The page of a clinic that doesn't exist. It looks the same for a clinic that the operator may not see. */
export function NoClinic() {
  const seesAll = usePlatformCan()({ on: 'organizations', action: 'read_all' });
  return (
    <View className="flex-1 items-center justify-center p-6">
      <NonIdealState
        variant="compact"
        icon={icon}
        {...(seesAll
          ? { title: 'العيادة غير موجودة' }
          : {
              title: 'لا يمكن الاطّلاع على هذه العيادة',
              subtitle: 'ربما انتهى التكليف بها، أو لم تعد موجودة.',
            })}
      />
    </View>
  );
}
