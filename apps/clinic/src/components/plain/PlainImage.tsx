import { Image } from 'react-native';

export type PlainImageProps = {
  uri: string;
  resizeMode?: 'cover' | 'contain';
  className: string;
  testID?: string;
  /** It may be enlarged, and is kept in more detail than its place has. */
  isDetailed?: boolean;
  /** Told its own size, in pixels. */
  onLoad?: (width: number, height: number) => void;
  onError?: () => void;
};

/** A picture that fills its place, and appears whole. Until then, and when it can't be had, one sees what lies beneath. */
export const PlainImage = ({ uri, isDetailed, onLoad, ...props }: PlainImageProps) => (
  <Image
    source={{ uri }}
    fadeDuration={0}
    resizeMethod={isDetailed ? 'scale' : 'auto'}
    onLoad={onLoad && (({ nativeEvent: { source } }) => onLoad(source.width, source.height))}
    {...props}
  />
);
