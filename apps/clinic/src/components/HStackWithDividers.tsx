import { Children, Fragment, isValidElement } from 'react';
import { View, type ViewProps } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { Text } from './Text';

/** Short facts in a row, parted by a thin line. */
export function HStackWithDividers({ children, className, ...props }: ViewProps) {
  const entries = Children.toArray(children);
  return (
    <View className={mergeClasses(className, 'flex-row items-center gap-0.5 md:gap-2')} {...props}>
      {entries.map((entry, index) => (
        <Fragment key={isValidElement(entry) ? entry.key : String(entry)}>
          {entry}
          {index < entries.length - 1 && (
            <Text aria-hidden className="text-outline-300 text-xs">
              {'|'}
            </Text>
          )}
        </Fragment>
      ))}
    </View>
  );
}
