import { View } from 'react-native';
import { Text } from '#/components/Text';

/** What a step is about, and a line on what its answers concern. */
export const StepHeading = ({ title, note }: { title: string; note?: string }) => (
  <View className="gap-1">
    <Text role="heading" aria-level={1} className="font-semibold text-xl">
      {title}
    </Text>
    {note ? <Text className="text-sm text-typography-500">{note}</Text> : null}
  </View>
);
