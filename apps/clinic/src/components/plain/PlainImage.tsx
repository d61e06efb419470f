import { Image } from 'react-native';

export type PlainImageProps = { uri: string; resizeMode?: 'cover' | 'contain'; className: string; testID?: string };

/** A picture that fills its place, and appears whole. Until then, and when it can't be had, one sees what lies beneath. */
export const PlainImage = ({ uri, ...props }: PlainImageProps) => (
  <Image source={{ uri }} fadeDuration={0} {...props} />
);
