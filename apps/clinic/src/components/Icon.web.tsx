import type { ComponentType } from 'react';
import type { IconComponent, IconProps } from './Icon';

export type { IconComponent, IconProps };

type Props = {
  as: IconComponent;
  className?: string;
  color?: string;
  width?: number | string;
  height?: number | string;
  strokeWidth?: number;
};

/**
 * An outline icon that takes its size and colour from its classes. Here the browser reads them itself: asking it for
 * what they stand for, as phones must, would take longer than all else that a row of a list consists of.
 */
export function Icon({ as, className, strokeWidth = 2, ...given }: Props) {
  const Outline = as as ComponentType<Omit<IconProps, 'style'> & { style: object }>;
  return <Outline {...given} strokeWidth={strokeWidth} aria-hidden style={{ $$css: true, icon: className }} />;
}
