import { View, type ViewProps } from 'react-native';

export type PlainViewProps = Pick<ViewProps, 'children' | 'testID' | 'aria-hidden'> & {
  className: string;
  style?: {
    top?: `${number}%`;
    height?: `${number}%`;
    minHeight?: number;
    backgroundColor?: string;
    borderColor?: string;
  };
};

/**
 * A box that renders quickly, for parts of which there are thousands, such as a calendar's blocks. It takes no presses.
 * With an `opacity`, Android would apply that to each child, and show an avatar's letter through its picture.
 */
export const PlainView = (props: PlainViewProps) => <View needsOffscreenAlphaCompositing {...props} />;
