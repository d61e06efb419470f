import { View } from 'react-native';
import { Icon, type IconComponent } from '#/components/Icon';

/** `x` and `y` are where its centre lies. */
type Props = { icon: IconComponent; size: number; x: number; y: number };

/** What is smaller has no room for a drawing. */
const ICON_FROM = 16;

/** Looks like the thumb of a slider, since it is held in the same way. */
export const HandleDisc = ({ icon, size, x, y }: Props) => (
  <View
    className="absolute items-center justify-center rounded-full border-2 border-primary-600 bg-background-0 shadow-sm"
    style={{ width: size, height: size, start: x - size / 2, top: y - size / 2 }}
  >
    {size >= ICON_FROM && <Icon as={icon} width={size * 0.55} height={size * 0.55} className="text-primary-700" />}
  </View>
);
