import type { IconComponent, IconProps } from './Icon';

type Props = Pick<IconProps, 'className' | 'color' | 'width' | 'height' | 'strokeWidth'> & { as: IconComponent };

/**
 * An outline icon that takes its size and colour from its classes. Here the browser reads them itself: asking it for
 * what they stand for, as phones must, would take longer than all else that a row of a list consists of.
 */
export const Icon = ({ as: Outline, ...props }: Props) => <Outline strokeWidth={2} aria-hidden {...props} />;
