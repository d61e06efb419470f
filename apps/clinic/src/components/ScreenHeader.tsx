import { useRouter } from 'expo-router';
import ChevronRight from 'lucide-react-native/icons/chevron-right';
import { View } from 'react-native';
import { IconButton } from './IconButton';
import { Text } from './Text';

/** The title of a screen that was opened from another, with the way back. */
export function ScreenHeader({ title }: { title: string }) {
  const router = useRouter();
  return (
    <View className="h-14 flex-row items-center gap-1 ps-1 pe-4">
      <IconButton
        icon={ChevronRight}
        label="رجوع"
        onPress={() => (router.canGoBack() ? router.back() : router.replace('/'))}
      />
      <Text role="heading" className="font-semibold text-lg">
        {title}
      </Text>
    </View>
  );
}
