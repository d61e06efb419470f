import type { TextProps } from 'react-native';
import { SensitiveText } from '../sensitive/SensitiveText';
import { Text } from '../Text';

export type PlainTextProps = Pick<TextProps, 'children' | 'aria-hidden'> & {
  /** Font, size and colour too: there are none to begin with. */
  className: string;
  style?: { color?: string };
  isSensitive?: boolean;
  /** After so many lines it ends in "…". Left out, it is one line that has room, as a number that is never cut. */
  lines?: 1 | 2 | 3;
};

/** A text for what is drawn by the thousand. */
export const PlainText = ({ isSensitive, lines, ...props }: PlainTextProps) => {
  const Kind = isSensitive ? SensitiveText : Text;
  return <Kind numberOfLines={lines ?? 1} ellipsizeMode={lines ? 'tail' : 'clip'} {...props} />;
};
