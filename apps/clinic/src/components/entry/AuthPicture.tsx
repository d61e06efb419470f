/*
 * Fills the column beside the entry screens with one photo under a coloured gradient. The gradient
 * lies over the image at 85% opacity, so the photo only shines through. The whole is decoration
 * and hidden from screen readers.
 */
import { useState } from 'react';
import { Image, View } from 'react-native';
import { Defs, LinearGradient, Rect, Stop, Svg } from 'react-native-svg';
import { useSvgIdPrefix } from '../useSvgIdPrefix';

/**
 * Each path is written out because Metro resolves require calls when bundling and cannot follow a
 * computed name. A new picture needs its own line, and the random choice adapts to the length.
 */
const PICTURES = [
  require('#assets/images/preauth/preauth-01.webp'),
  require('#assets/images/preauth/preauth-02.webp'),
  require('#assets/images/preauth/preauth-03.webp'),
  require('#assets/images/preauth/preauth-04.webp'),
  require('#assets/images/preauth/preauth-05.webp'),
  require('#assets/images/preauth/preauth-06.webp'),
  require('#assets/images/preauth/preauth-07.webp'),
  require('#assets/images/preauth/preauth-08.webp'),
  require('#assets/images/preauth/preauth-09.webp'),
  require('#assets/images/preauth/preauth-10.webp'),
  require('#assets/images/preauth/preauth-11.webp'),
  require('#assets/images/preauth/preauth-12.webp'),
  require('#assets/images/preauth/preauth-13.webp'),
  require('#assets/images/preauth/preauth-14.webp'),
  require('#assets/images/preauth/preauth-15.webp'),
  require('#assets/images/preauth/preauth-16.webp'),
  require('#assets/images/preauth/preauth-17.webp'),
  require('#assets/images/preauth/preauth-18.webp'),
  require('#assets/images/preauth/preauth-19.webp'),
  require('#assets/images/preauth/preauth-20.webp'),
  require('#assets/images/preauth/preauth-21.webp'),
  require('#assets/images/preauth/preauth-22.webp'),
  require('#assets/images/preauth/preauth-23.webp'),
  require('#assets/images/preauth/preauth-24.webp'),
  require('#assets/images/preauth/preauth-25.webp'),
];

/** A picture that fills its column, chosen at random at each visit. */
export function AuthPicture() {
  // The initializer runs once per mount, so the picture stays the same when the component renders
  // again. Math.random stays below 1, which keeps the index in range: with 25 pictures, 0.5 gives
  // index 12 and 0.99 gives 24, the last one.
  const [picture] = useState(() => PICTURES[Math.floor(Math.random() * PICTURES.length)]);
  // The fill finds its gradient by id, and on the web ids are shared by the whole page, hence the
  // prefix.
  const tint = useSvgIdPrefix()('tint');
  return (
    <View className="flex-1" role="presentation" aria-hidden>
      <Image source={picture} alt="" resizeMode="cover" className="absolute inset-0 h-full w-full" />
      <Svg width="100%" height="100%" opacity={0.85}>
        <Defs>
          <LinearGradient id={tint} x1="0" y1="0" x2="0" y2="1">
            <Stop offset="0" stopColor="#2f7680" />
            <Stop offset="1" stopColor="#153539" />
          </LinearGradient>
        </Defs>
        <Rect width="100%" height="100%" fill={`url(#${tint})`} />
      </Svg>
    </View>
  );
}
