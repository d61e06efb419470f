import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Text } from '../Text';

export type PreferenceOption<Value extends string> = {
  value: Value;
  label: string;
  description?: ReactNode;
};

/** Styles a string as an explanation; an element is rendered as it is. */
export const PreferenceNote = ({ children }: { children: ReactNode }) =>
  typeof children === 'string' ? <Text className="text-typography-500 text-xs">{children}</Text> : children;

/** The title of a preference, above its choices. */
export const PreferenceHeading = ({ title, description }: { title: string; description?: ReactNode }) => (
  <View className="gap-0.5">
    <Text className="font-semibold text-sm">{title}</Text>
    <PreferenceNote>{description}</PreferenceNote>
  </View>
);
