import type { Ability } from '@quorvelane/domain/permissions';
import type { ReactNode } from 'react';
import { mergeClasses } from '#/utils/mergeClasses';
import { Button, type ButtonAction, ButtonIcon, type ButtonProps, ButtonText } from '../Button';
import type { IconComponent } from '../Icon';
import { ProtectedButton } from '../permissions/ProtectedButton';
import { useIsTouch } from '../viewport';
import { useInlineActionUnderline } from './useInlineActionUnderline';

type Props = {
  children: ReactNode;
  onPress: () => void;
  /** The right that the action needs; without it, everybody may press. */
  ability?: Ability;
  tone?: ButtonAction;
  icon?: IconComponent;
  className?: string;
  testID?: string;
};

/** An action that belongs to a figure, as a link below it. */
export function InlineAction({ children, ability, tone = 'primary', icon, className, ...props }: Props) {
  const { style } = useInlineActionUnderline();
  const isTouch = useIsTouch();
  const button: ButtonProps = {
    ...props,
    variant: 'link',
    action: tone,
    size: 'xs',
    // Several may be below each other: a real height, unlike `hitSlop`, keeps their touch targets from overlapping.
    className: mergeClasses('gap-1 self-start px-0', isTouch && 'min-h-11', className),
    children: (
      <>
        {icon && <ButtonIcon as={icon} className="size-3.5" />}
        <ButtonText style={style}>{children}</ButtonText>
      </>
    ),
  };
  return ability ? <ProtectedButton ability={ability} {...button} /> : <Button {...button} />;
}
