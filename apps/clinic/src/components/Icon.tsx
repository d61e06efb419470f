import type { LucideProps } from 'lucide-react-native';
import type { ComponentType } from 'react';
import { withUniwind } from 'uniwind';

export type IconProps = LucideProps;
/** Any drawing that can be used as an icon. */
export type IconComponent = ComponentType<IconProps>;

type Drawn = {
  as: IconComponent;
  color?: string;
  width?: number | string;
  height?: number | string;
  strokeWidth?: number;
  style?: IconProps['style'];
};

const Drawing = ({ as: Outline, color, width, height, strokeWidth = 2, style }: Drawn) => (
  <Outline color={color} width={width} height={height} strokeWidth={strokeWidth} style={style} aria-hidden />
);

/**
 * An outline icon that takes its size and colour from its classes.
 *
 *     <Icon as={Search} className="size-5 text-typography-500" />
 */
export const Icon = withUniwind(Drawing, {
  color: { fromClassName: 'className', styleProperty: 'color' },
  width: { fromClassName: 'className', styleProperty: 'width' },
  height: { fromClassName: 'className', styleProperty: 'height' },
});
