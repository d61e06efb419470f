import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { Text } from '../Text';

type Props = {
  /** A string is cut if it has no room; anything else is rendered as it is. */
  title: ReactNode;
  /** At the end of the title's line: a menu, or the figures' filter. */
  titleAccessory?: ReactNode;
  children: ReactNode;
  className?: string;
  style?: StyleProp<ViewStyle>;
  contentClassName?: string;
  testID?: string;
};

/** A headline figure of a page with its title. Cards in a row have the same height. */
export const SummaryCard = ({ title, titleAccessory, children, className, style, contentClassName, testID }: Props) => (
  <View testID={testID} className={mergeClasses('min-w-0', className)} style={style}>
    {/* The `z-index` puts the menu's larger touch target above the figures. */}
    <View testID="summary-card-title" className="z-[1] h-6 flex-row items-center justify-between gap-2">
      {typeof title === 'string' ? (
        <Text numberOfLines={1} className="shrink text-typography-600 text-xs">
          {title}
        </Text>
      ) : (
        title
      )}
      {titleAccessory}
    </View>
    <View className={mergeClasses('grow gap-1', contentClassName)}>{children}</View>
  </View>
);
