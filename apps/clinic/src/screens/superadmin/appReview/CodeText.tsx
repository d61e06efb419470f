import type { TextProps } from 'react-native';
import { Text } from '#/components/Text';
import { mergeClasses } from '#/utils/mergeClasses';

/** A code, password or address, which runs from left to right also among Arabic words. */
export const CodeText = ({ className, style, ...props }: TextProps) => (
  <Text
    selectable
    className={mergeClasses('shrink font-mono text-sm', className)}
    style={[{ writingDirection: 'ltr' }, style]}
    {...props}
  />
);
