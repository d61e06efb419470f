import { Text as NativeText, type TextProps } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { keepNumbersWhole } from './plain/keepNumbersWhole';

/**
 * Every text of the application: the body font, ink colour and reading direction, also that of typed numbers.
 * Each weight is a font family: `font-medium` for names and buttons, `font-semibold` for titles.
 * A heading has level 2 by default: level 1 belongs to the page's title.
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
        // `numberOfLines` clips what rises above the first line, as upper Arabic marks do: give them room.
        numberOfLines !== undefined && 'py-1 -my-1',
        // Below several lines, that room would show the top of the next one. Dots below letters need a part of it.
        numberOfLines !== undefined && numberOfLines > 1 && 'pb-0.75 -mb-0.75',
        className,
      )}
      {...props}
    >
      {typeof children === 'string' ? keepNumbersWhole(children) : children}
    </NativeText>
  );
}
