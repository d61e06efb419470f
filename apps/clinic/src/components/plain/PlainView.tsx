import { View, type ViewProps } from 'react-native';

export type PlainViewProps = Pick<ViewProps, 'children' | 'testID' | 'aria-hidden'> & {
  className: string;
  style?: { backgroundColor?: string; borderColor?: string; minHeight?: number };
};

/**
 * A box for what is drawn by the thousand, as the blocks of a calendar are. It takes no presses. Where it is faint,
 * Android would make each thing in it so, and show a letter through the face above it.
 */
export const PlainView = (props: PlainViewProps) => <View needsOffscreenAlphaCompositing {...props} />;
