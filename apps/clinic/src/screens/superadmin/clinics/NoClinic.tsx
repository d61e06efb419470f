import Hospital from 'lucide-react-native/icons/hospital';
import { View } from 'react-native';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { usePlatformCan } from '#/library/permissions/platformPermissionChecker';

const icon = stateIcon(Hospital);

/** Stands on the page of a clinic that there is not. Whoever doesn't see all learns no more of one that others look after. */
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
