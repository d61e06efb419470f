/*
 * Puts a thumbnail into a square frame with a border, 40 pixels wide unless told otherwise.
 * `className` styles the frame and isn't handed on to the picture.
 */
import { View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { FileThumbnail, type FileThumbnailProps } from './FileThumbnail';

/**
 * Without `iconPx`, an icon in the box is sized by `iconSize` alone.
 */
type Props = Omit<FileThumbnailProps, 'iconPx'> & {
  /** In pixels, both ways. */
  size?: number;
  testID?: string;
};

/** A document's picture at the start of a row. */
export const FileThumbnailBox = ({ size = 40, className, testID, ...thumbnail }: Props) => (
  <View
    testID={testID}
    style={{ width: size, height: size }}
    className={mergeClasses(
      'shrink-0 items-center justify-center overflow-hidden rounded-md border border-outline-200 bg-background-100 shadow-sm',
      className,
    )}
  >
    <FileThumbnail {...thumbnail} />
  </View>
);
