import { mergeClasses } from '#/utils/mergeClasses';
import { Icon, type IconComponent } from '../Icon';
import { useGetAccessibleColors } from '../useGetAccessibleColors';

type Props = { as: IconComponent; hexColor?: string | null; className?: string };

/** The icon of an option, in the colour that people gave it. */
export function ColoredOptionIcon({ as, hexColor, className }: Props) {
  const { icon } = useGetAccessibleColors()(hexColor);
  return (
    <Icon
      as={as}
      className={mergeClasses('size-4 text-typography-600', className)}
      color={hexColor ? icon : undefined}
    />
  );
}
