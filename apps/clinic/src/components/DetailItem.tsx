import type { ComponentType, ReactNode } from 'react';
import { type TextProps, View } from 'react-native';
import { Icon, type IconComponent } from './Icon';
import { Text } from './Text';

type Props = {
  icon: IconComponent;
  /** Names the value for screen readers. */
  label: string;
  children: ReactNode;
  textComponent?: ComponentType<TextProps>;
};

/** A labelled value with its icon, such as a phone number. */
export const DetailItem = ({ icon, label, children, textComponent: Value = Text }: Props) => (
  <View className="max-w-full flex-row items-start gap-2">
    <View className="mt-1">
      <Icon as={icon} className="size-4 text-typography-500" />
    </View>
    <Value className="sr-only">{label}</Value>
    <Value className="min-w-0 shrink font-medium">{children}</Value>
  </View>
);

/** A `DetailItem` whose value is one line. */
export const InlineDetailItem = ({
  icon,
  label,
  children,
  textComponent: Value = Text,
  testID,
}: Props & { testID?: string }) => (
  <View testID={testID} className="flex-row items-center gap-2">
    <Icon as={icon} className="size-4 text-typography-500" />
    <Text className="sr-only">{label}</Text>
    <Value className="shrink font-medium">{children}</Value>
  </View>
);
