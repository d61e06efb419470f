import { ActivityIndicator, View } from 'react-native';
import { Text } from '#/components/Text';

/** Between two steps, while something is fetched or made ready. */
export const OnboardingWait = ({ message }: { message: string }) => (
  <View
    role="status"
    testID="onboarding-wait"
    className="flex-1 items-center justify-center gap-4 bg-background-0 px-6"
  >
    <ActivityIndicator size="large" colorClassName="accent-primary-600" />
    <Text className="text-center text-typography-500">{message}</Text>
  </View>
);
