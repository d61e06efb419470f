import Lock from 'lucide-react-native/icons/lock';
import { View } from 'react-native';
import { NonIdealState, type NonIdealStateAction, stateIcon } from '#/components/NonIdealState';

const lock = stateIcon(Lock);

/** Replaces the page of an account that the member may not see. */
export const NoAccess = ({ action }: { action?: NonIdealStateAction }) => (
  <View className="flex-1 items-center justify-center px-6">
    <NonIdealState
      icon={lock}
      title="الدخول غير مُصرّح لك"
      subtitle="لا تملك الصلاحيات الكافية لعرض هذه الصفحة"
      action={action}
    />
  </View>
);
