import { Text, type TextProps } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { PREVIEW_BOLD, PREVIEW_FONT_FAMILY } from './PREVIEW_FONT_FAMILY';

type Props = TextProps & {
  color: string;
  isBold?: boolean;
  /** For dates, times and footers. */
  isSmall?: boolean;
};

/** A text in the chat's own font and colours, which are not the application's. */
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
