import { Text as NativeText, type TextProps } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { keepNumbersWhole } from './plain/keepNumbersWhole';

/**
 * Every text of the application: the body font, ink colour and reading direction, also that of typed numbers.
 * A weight is a family here: `font-medium` for names and buttons, `font-semibold` for titles.
 * A heading is one below the page's title, which alone has the first level.
 *
 *     <Text className="text-sm text-typography-500">{phone}</Text>
 */
export function Text({ className, numberOfLines, children, ...props }: TextProps) {
  return (
    <NativeText
      numberOfLines={numberOfLines}
      aria-level={props.role === 'heading' ? 2 : undefined}
      className={mergeClasses(
        'text-start font-sans text-base text-typography-900',
        // A cut-off line hides what rises above it, and with it the upper Arabic marks: give them room.
        numberOfLines !== undefined && 'py-1 -my-1',
        // Below several lines that room would show the top of the next one. Dots below letters need a part of it.
        numberOfLines !== undefined && numberOfLines > 1 && 'pb-0.75 -mb-0.75',
        className,
      )}
      {...props}
    >
      {typeof children === 'string' ? keepNumbersWhole(children) : children}
    </NativeText>
  );
}
