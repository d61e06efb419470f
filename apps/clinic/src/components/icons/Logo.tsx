import { View } from 'react-native';
import { Text } from '../Text';
import { SvgSymbol } from './SvgSymbol';

/** The product's mark above its name. */
export const Logo = () => (
  <View role="img" aria-label="كورفيلان" className="items-center gap-3">
    <SvgSymbol width={72} height={72} />
    <Text aria-hidden className="font-semibold text-3xl text-primary-700">
      كورفيلان
    </Text>
  </View>
);
