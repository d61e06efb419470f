import type { Permission } from '@quorvelane/domain/permissions';
import type { Ref } from 'react';
import { Pressable, type PressableProps, type View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { Icon, type IconComponent } from '../Icon';
import type { MenuChildren } from '../layers/MenuParts';
import { ResponsiveMenu } from '../layers/ResponsiveMenu';
import { StepUpButtonIcon } from '../permissions/StepUpIcons';
import { Text } from '../Text';

export type FabPlacement = 'bottom right' | 'bottom left' | 'top right' | 'top left' | 'top center' | 'bottom center';

export type FabProps = Omit<PressableProps, 'children' | 'ref'> & {
  ref?: Ref<View>;
  icon: IconComponent;
  /** The accessible label; also shown as text on the primary button, and on others with `hasWords`. */
  label: string;
  hasWords?: boolean;
  size?: 'sm' | 'md';
  variant?: 'primary' | 'secondary';
  placement?: FabPlacement;
  /** The entries of the menu that the button opens, instead of having an `onPress`. */
  menu?: MenuChildren;
  /** The operator's right that it needs. A shield is shown where a second factor is asked for first. */
  stepUp?: Permission;
};

const shapes = {
  sm: { round: 'size-11', written: 'h-11 px-4' },
  md: { round: 'size-12', written: 'h-12 px-5' },
};

/** A floating action button, for the main action of a screen. */
export function Fab({ menu, ...props }: FabProps) {
  if (!menu) return <RoundButton {...props} />;
  return (
    <ResponsiveMenu label={props.label} trigger={(trigger) => <RoundButton {...props} {...trigger} />}>
      {menu}
    </ResponsiveMenu>
  );
}

function RoundButton({
  icon,
  label,
  size = 'md',
  variant = 'primary',
  hasWords = variant === 'primary' && size === 'md',
  placement: _,
  stepUp,
  className,
  ...props
}: Omit<FabProps, 'menu'>) {
  return (
    <Pressable
      role="button"
      aria-label={label}
      className={mergeClasses(
        'flex-row items-center justify-center gap-2 rounded-full shadow-md',
        variant === 'primary' ? 'bg-primary-600 active:bg-primary-700' : 'bg-success-600 active:bg-success-700',
        shapes[size][hasWords ? 'written' : 'round'],
        props.disabled && 'opacity-40',
        className,
      )}
      {...props}
    >
      <Icon as={icon} className="size-5 text-background-0" />
      {hasWords && <Text className="font-semibold text-background-0 text-sm">{label}</Text>}
      {stepUp && <StepUpButtonIcon permission={stepUp} className="size-5 text-background-0" />}
    </Pressable>
  );
}
