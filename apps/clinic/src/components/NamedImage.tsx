import { Image, type ImageProps } from 'react-native';

/** A picture that says something. In browsers, nobody hears the `alt` of an `Image`. */
export const NamedImage = ({ alt, ...props }: ImageProps & { alt: string }) => (
  <Image alt={alt} aria-label={alt} {...props} />
);
