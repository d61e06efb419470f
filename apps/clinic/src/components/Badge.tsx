import type { ReactNode } from 'react';
import { View } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { Icon, type IconComponent } from './Icon';
import { Text } from './Text';

const tones = {
  info: { box: 'bg-info-100', text: 'text-info-800', icon: 'text-info-700' },
  warning: { box: 'bg-warning-100', text: 'text-warning-800', icon: 'text-warning-700' },
  error: { box: 'bg-error-100', text: 'text-error-800', icon: 'text-error-700' },
  success: { box: 'bg-success-100', text: 'text-success-800', icon: 'text-success-700' },
  secondary: { box: 'bg-secondary-100', text: 'text-secondary-800', icon: 'text-secondary-700' },
};

type Props = { tone: keyof typeof tones; icon: IconComponent; children: ReactNode; className?: string };

/** A state that the system knows. What a person chose, in a colour of theirs, is a `LabelChip`. */
export const Badge = ({ tone, icon, children, className }: Props) => (
  <View className={mergeClasses('h-6 flex-row items-center gap-1 rounded-full px-2', tones[tone].box, className)}>
    <Icon as={icon} className={mergeClasses('size-3.5', tones[tone].icon)} />
    <Text numberOfLines={1} className={mergeClasses('font-medium text-xs', tones[tone].text)}>
      {children}
    </Text>
  </View>
);
