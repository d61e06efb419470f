import UserRoundX from 'lucide-react-native/icons/user-round-x';
import { View } from 'react-native';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';

const icon = stateIcon(UserRoundX);

/** The page of an account that doesn't exist. */
export const NoUser = () => (
  <View className="flex-1 items-center justify-center p-6">
    <NonIdealState variant="compact" icon={icon} title="المستخدم غير موجود" />
  </View>
);
