import { Image } from 'react-native';

export type PlainImageProps = {
  uri: string;
  resizeMode?: 'cover' | 'contain';
  className: string;
  testID?: string;
  /** The picture is enlarged, so that it is decoded in full detail. */
  isDetailed?: boolean;
  /** Called with the picture's own size, in pixels. */
  onLoad?: (width: number, height: number) => void;
  onError?: () => void;
};

/**
 * A picture that fills its parent. It is transparent until it has loaded, and if that fails.
 *
 * Android halves files that are wider or higher than 2048 pixels, also with "scale"; "none" keeps all pixels.
 */
export const PlainImage = ({ uri, isDetailed, onLoad, ...props }: PlainImageProps) => (
  <Image
    source={{ uri }}
    fadeDuration={0}
    resizeMethod={isDetailed ? 'none' : 'auto'}
    onLoad={onLoad && (({ nativeEvent: { source } }) => onLoad(source.width, source.height))}
    {...props}
  />
);
