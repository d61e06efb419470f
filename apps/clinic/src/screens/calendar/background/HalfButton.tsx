/*
 * Draws a small icon button whose label serves both as its hover tooltip and as its accessible
 * name. The caller decides what a press or a hover does.
 */
import type { ViewStyle } from 'react-native';
import { Pressable } from 'react-native';
import { Icon, type IconComponent } from '#/components/Icon';
import type { Placement } from '#/components/layers/popups.types';
import { HoverOnlyTooltip } from '#/components/layers/Tooltip';

type Props = {
  label: string;
  testID: string;
  icon: IconComponent;
  placement?: Placement;
  /**
   * Must bring the position, size and rounding, since the component itself adds just absolute
   * placement, centring and colour.
   */
  className: string;
  style?: ViewStyle;
  onPress: () => void;
  onHoverIn: () => void;
  onHoverOut: () => void;
};

/** A half disc on the edge of the shown days or hours, which reveals hidden ones. */
export const HalfButton = ({ label, icon, placement, className, ...props }: Props) => (
  <HoverOnlyTooltip label={label} placement={placement}>
    {(trigger) => (
      <Pressable
        {...trigger}
        {...props}
        role="button"
        aria-label={label}
        className={`absolute items-center justify-center bg-primary-600 web:hover:bg-primary-700 ${className}`}
      >
        <Icon as={icon} className="size-2.5 text-background-0" strokeWidth={3} />
      </Pressable>
    )}
  </HoverOnlyTooltip>
);
