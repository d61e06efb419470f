import { View } from 'react-native';
import { Path, Rect, Svg } from 'react-native-svg';
import { Text } from '../Text';

/** The product's mark above its name. */
export const Logo = () => (
  <View role="img" aria-label="كورفيلان" className="items-center gap-3">
    <Svg width={72} height={72} viewBox="0 0 64 64">
      <Rect width={64} height={64} rx={14} fill="#2b6c75" />
      <Path
        d="M21 14c-7 0-11 5-10 12 .8 5.5 3.5 8 4.5 14C16.5 46 17 52 20.500 52c4.5 0 4-13 11.500-13s7 13 11.500 13c3.500 0 4-6 5-12 1-6 3.700-8.500 4.5-14 1-7-3-12-10-12-5 0-7 2.500-11 2.500S26 14 21 14z"
        fill="#fff"
      />
    </Svg>
    <Text aria-hidden className="font-semibold text-3xl text-primary-700">
      كورفيلان
    </Text>
  </View>
);
