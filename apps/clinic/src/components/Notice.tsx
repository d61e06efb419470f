import type { LucideIcon } from 'lucide-react-native';
import type { ReactNode } from 'react';
import { ActivityIndicator, View } from 'react-native';
import { Icon } from './Icon';
import { Text } from './Text';

type Props = {
  /** Without an icon, something is still on its way. */
  icon?: LucideIcon;
  title: string;
  text?: string;
  testID?: string;
  children?: ReactNode;
};

/** What stands in place of content that is missing: what it is, and what to do first. */
export function Notice({ icon, title, text, testID, children }: Props) {
  return (
    <View testID={testID} className="flex-1 items-center justify-center gap-4 px-6 py-12">
      <View className="size-24 items-center justify-center rounded-full bg-background-100">
        {icon ? (
          <Icon as={icon} strokeWidth={1.25} className="size-10 text-secondary-700" />
        ) : (
          <ActivityIndicator size="large" colorClassName="accent-primary-600" />
        )}
      </View>
      <Text role="heading" className="text-center font-semibold text-2xl">
        {title}
      </Text>
      {text ? <Text className="max-w-96 text-center text-typography-500">{text}</Text> : null}
      {children}
    </View>
  );
}
