import type { IconComponent, IconProps } from './Icon';

type Props = Pick<IconProps, 'className' | 'color' | 'width' | 'height' | 'strokeWidth'> & { as: IconComponent };

/**
 * An outline icon that takes its size and colour from its classes. In a browser these are plain CSS classes. Resolving
 * them in JavaScript, as on phones, would take longer than everything else in a row of a list.
 */
export const Icon = ({ as: Outline, ...props }: Props) => <Outline strokeWidth={2} aria-hidden {...props} />;
