import { G, Path, Rect, Svg, type SvgProps } from 'react-native-svg';

/** The product's symbol. */
export const SvgSymbol = (props: SvgProps) => (
  <Svg width={64} height={64} viewBox="0 0 16.933 16.933" {...props}>
    <G transform={`scale(${16.933 / 64})`}>
      <Rect width={64} height={64} rx={14} fill="#2b6c75" />
      <Path
        fill="#fff"
        d="M21 14c-7 0-11 5-10 12 .8 5.5 3.5 8 4.5 14C16.5 46 17 52 20.5 52c4.5 0 4-13 11.5-13s7 13 11.5 13c3.5 0 4-6 5-12 1-6 3.7-8.5 4.5-14 1-7-3-12-10-12-5 0-7 2.5-11 2.5S26 14 21 14z"
      />
    </G>
  </Svg>
);
