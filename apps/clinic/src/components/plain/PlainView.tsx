import { View, type ViewProps } from 'react-native';

export type PlainViewProps = Pick<ViewProps, 'children' | 'testID' | 'aria-hidden'> & {
  className: string;
  style?: { backgroundColor?: string; borderColor?: string; minHeight?: number };
};

/** A box for what is drawn by the thousand, as the blocks of a calendar are. It takes no presses. */
export const PlainView = (props: PlainViewProps) => <View {...props} />;
