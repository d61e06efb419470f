import Sparkles from 'lucide-react-native/icons/sparkles';
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, type TextProps, View, type ViewStyle } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { Icon, type IconComponent } from '../Icon';
import { Text } from '../Text';
import { useGradientColors } from './aiColors';
import { type AiSize, type AiVariant, aiButtonIconStyle, aiButtonTextStyle } from './aiStyles';

type Look = { size?: AiSize; variant?: AiVariant; className?: string };

/** Text in the first colour of the gradient that marks suggestions. */
export function AiGradientText({
  size = 'sm',
  variant = 'link',
  className,
  style,
  ...props
}: Look & Omit<TextProps, 'className'>) {
  const { brandColor } = useGradientColors();
  return (
    <Text
      className={aiButtonTextStyle({ variant, size }, className)}
      style={[{ color: brandColor }, style]}
      {...props}
    />
  );
}

/** An icon in the first colour of the gradient that marks suggestions. */
export function AiGradientIcon({
  as,
  size = 'sm',
  variant = 'link',
  className,
  style,
}: Look & { as: IconComponent; style?: StyleProp<ViewStyle & { color?: string; width?: number; height?: number }> }) {
  const { brandColor } = useGradientColors();
  // Drawings take these three before their style, and the class has a size.
  const { color = brandColor, width, height, ...rest } = StyleSheet.flatten(style) ?? {};
  return (
    <Icon
      as={as}
      {...{ color, width, height }}
      style={rest}
      className={aiButtonIconStyle({ variant, size }, className)}
    />
  );
}

type TitleProps = { children: ReactNode; icon?: IconComponent; size?: AiSize; className?: string; testID?: string };

/** The heading above suggestions that the application makes by itself. */
export const AiSectionTitle = ({ children, icon = Sparkles, size = 'sm', className, testID }: TitleProps) => (
  <View testID={testID} className={mergeClasses('flex-row items-center gap-[6px]', className)}>
    <AiGradientIcon as={icon} size={size} />
    <AiGradientText size={size}>{children}</AiGradientText>
  </View>
);
