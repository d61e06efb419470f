import type { TextProps } from 'react-native';
import { SensitiveText } from '../sensitive/SensitiveText';
import { Text } from '../Text';

export type PlainTextProps = Pick<TextProps, 'children' | 'aria-hidden'> & {
  /** Must also set font, size and colour, for which there are no defaults. */
  className: string;
  style?: { color?: string };
  isSensitive?: boolean;
  /** The number of lines after which it ends in "…". By default, it is one line that is never cut, such as a number. */
  lines?: 1 | 2 | 3;
};

/** A text that renders quickly, for parts of which there are thousands. */
export const PlainText = ({ isSensitive, lines, ...props }: PlainTextProps) => {
  const Kind = isSensitive ? SensitiveText : Text;
  return <Kind numberOfLines={lines ?? 1} ellipsizeMode={lines ? 'tail' : 'clip'} {...props} />;
};
