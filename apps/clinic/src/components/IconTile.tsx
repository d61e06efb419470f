/*
 * Draws an icon in the middle of a tinted square, where a single tone picks the square's colour
 * and the icon's together.
 */
import { View } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { Icon, type IconComponent } from './Icon';

/**
 * The order within a pair matters: index 0 goes to the square, index 1 to the icon.
 */
const tones = {
  primary: ['bg-primary-100', 'text-primary-700'],
  amber: ['bg-warning-100', 'text-warning-700'],
  green: ['bg-success-100', 'text-success-700'],
  red: ['bg-error-100', 'text-error-700'],
  neutral: ['bg-background-100', 'text-typography-900'],
} as const;

type Props = { icon: IconComponent; tone?: keyof typeof tones; className?: string };

/** An icon in a tinted square, before a heading or a row. */
export const IconTile = ({ icon, tone = 'primary', className }: Props) => (
  <View className={mergeClasses('size-10 items-center justify-center rounded-md', tones[tone][0], className)}>
    <Icon as={icon} className={`size-5 ${tones[tone][1]}`} />
  </View>
);
