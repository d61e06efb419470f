import { Children, isValidElement } from 'react';
import { View, type ViewProps } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { Text } from './Text';

type Props = ViewProps & {
  /** Separates the facts, instead of a line. */
  dot?: '·' | '•';
};

/**
 * Short facts in a row, with dividers between them. Each fact has its divider before it, and a negative margin cuts off
 * those at the start of a line: so none is left over where the row wraps.
 */
export const HStackWithDividers = ({ dot, children, ...props }: Props) => (
  <View {...props}>
    <View className="-my-1 overflow-hidden py-1">
      <View className={mergeClasses('flex-row flex-wrap items-center', dot ? '-ms-3.5' : '-ms-1.5 md:-ms-4')}>
        {Children.toArray(children).map((entry, index) => (
          <View key={isValidElement(entry) ? entry.key : String(entry)} className="max-w-full flex-row items-center">
            <Text
              aria-hidden
              className={mergeClasses(
                'shrink-0 text-center text-xs',
                dot ? 'w-3.5 text-typography-500' : 'w-1.5 text-outline-300 md:w-4',
              )}
            >
              {index > 0 && (dot ?? '|')}
            </Text>
            {entry}
          </View>
        ))}
      </View>
    </View>
  </View>
);
