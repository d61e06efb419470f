/*
 * Draws a thin line over the full height of its children; being absolutely positioned it takes no
 * room, so any gap beside it has to come from `className` or the children.
 */
import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';

type Props = { children: ReactNode; className?: string; railClassName?: string; railStyle?: StyleProp<ViewStyle> };

/** Groups its children by a line along their start edge. */
export const StartRail = ({ children, className, railClassName, railStyle }: Props) => (
  <View className={mergeClasses('relative', className)}>
    <View
      pointerEvents="none"
      className={mergeClasses('absolute start-0 top-0 bottom-0 w-0.5 bg-outline-100', railClassName)}
      style={railStyle}
    />
    {children}
  </View>
);
