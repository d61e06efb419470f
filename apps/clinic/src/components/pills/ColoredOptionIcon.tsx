import { Icon, type IconComponent } from '../Icon';
import { useGetAccessibleColors } from '../useGetAccessibleColors';

type Props = { as: IconComponent; hexColor?: string | null };

/** The icon of a choice that people gave a colour. */
export function ColoredOptionIcon({ as, hexColor }: Props) {
  const { icon } = useGetAccessibleColors()(hexColor);
  return <Icon as={as} className="size-4 text-typography-600" color={hexColor ? icon : undefined} />;
}
