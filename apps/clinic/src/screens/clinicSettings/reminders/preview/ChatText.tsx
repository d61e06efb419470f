import { Text, type TextProps } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { PREVIEW_BOLD, PREVIEW_FONT_FAMILY } from './PREVIEW_FONT_FAMILY';

type Props = TextProps & {
  color: string;
  isBold?: boolean;
  /** Days, hours and what stands below a message. */
  isSmall?: boolean;
};

/** A text of the chat: its font and colours are not the application's. */
export const ChatText = ({ color, isBold = false, isSmall = false, className, style, ...props }: Props) => (
  <Text
    className={mergeClasses('text-start', !isSmall && 'text-sm', className)}
    style={[
      { color, fontFamily: PREVIEW_FONT_FAMILY },
      isBold && PREVIEW_BOLD,
      isSmall && { fontSize: 11, lineHeight: 16 },
      style,
    ]}
    {...props}
  />
);
