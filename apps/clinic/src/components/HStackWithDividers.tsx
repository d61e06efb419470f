import { Children, isValidElement } from 'react';
import { View, type ViewProps } from 'react-native';
import { Text } from './Text';

/**
 * Short facts in a row, parted by thin lines. Every fact brings the line before it, in a margin that is cut off: where
 * the row breaks, none is left over.
 */
export const HStackWithDividers = ({ children, ...props }: ViewProps) => (
  <View {...props}>
    <View className="-my-1 overflow-hidden py-1">
      <View className="-ms-1.5 flex-row flex-wrap items-center md:-ms-4">
        {Children.toArray(children).map((entry, index) => (
          <View key={isValidElement(entry) ? entry.key : String(entry)} className="max-w-full flex-row items-center">
            <Text aria-hidden className="w-1.5 text-center text-outline-300 text-xs md:w-4">
              {index > 0 && '|'}
            </Text>
            {entry}
          </View>
        ))}
      </View>
    </View>
  </View>
);
