import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { Text } from '../Text';

type Props = {
  /** A text is cut off where it finds no room; anything else stands as it is. */
  title: ReactNode;
  /** At the end of the title's line: a menu, or what the figures are narrowed to. */
  titleAccessory?: ReactNode;
  children: ReactNode;
  className?: string;
  style?: StyleProp<ViewStyle>;
  contentClassName?: string;
  testID?: string;
};

/** A headline figure of a page, under its title. Those of one row are equally high. */
export const SummaryCard = ({ title, titleAccessory, children, className, style, contentClassName, testID }: Props) => (
  <View testID={testID} className={mergeClasses('min-w-0', className)} style={style}>
    {/* Above the figures: a finger may miss its menu by a little. */}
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
