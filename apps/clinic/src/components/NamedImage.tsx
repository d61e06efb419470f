import { Image, type ImageProps } from 'react-native';

/** A picture with a text for screen readers, which in browsers don't tell the `alt` of an `Image`. */
export const NamedImage = ({ alt, ...props }: ImageProps & { alt: string }) => (
  <Image alt={alt} aria-label={alt} {...props} />
);
