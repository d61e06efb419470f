import type { TextProps } from 'react-native';
import { SensitiveText } from '../sensitive/SensitiveText';
import { Text } from '../Text';

export type PlainTextProps = Pick<TextProps, 'children'> & {
  /** Font, size and colour too: there are none to begin with. */
  className: string;
  style?: { color?: string };
  isSensitive?: boolean;
};

/** A line for what is drawn by the thousand. In browsers whatever stands around it has to cut it off. */
export const PlainText = ({ isSensitive, ...props }: PlainTextProps) => {
  const Kind = isSensitive ? SensitiveText : Text;
  return <Kind numberOfLines={1} ellipsizeMode="clip" {...props} />;
};
