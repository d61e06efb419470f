import { Image, type ImageProps, View } from 'react-native';
import type { PlainImageProps } from './PlainImage';

/** How many times as large as its place the frame of a detailed picture is: as far as anybody enlarges one. */
const FRAME = 8;
const frame = {
  position: 'absolute',
  width: `${FRAME * 100}%`,
  height: `${FRAME * 100}%`,
  left: `${(1 - FRAME) * 50}%`,
  top: `${(1 - FRAME) * 50}%`,
  transform: [{ scale: 1 / FRAME }],
} as const;

type FramedProps = Omit<PlainImageProps, 'className' | 'isDetailed'> & Pick<ImageProps, 'className' | 'style'>;

const Framed = ({ uri, onLoad, ...props }: FramedProps) => (
  <Image
    source={{ uri }}
    onLoad={onLoad && (({ nativeEvent: { source } }) => onLoad(source.width, source.height))}
    {...props}
  />
);

/**
 * A picture that fills its parent. It is transparent until it has loaded, and if that fails.
 *
 * An iPhone decodes no more pixels than the frame has. That of a detailed picture is larger, and drawn smaller.
 */
export const PlainImage = ({ isDetailed, className, ...props }: PlainImageProps) =>
  isDetailed ? (
    <View className={className}>
      <Framed {...props} style={frame} />
    </View>
  ) : (
    <Framed {...props} className={className} />
  );
