import type { Ability } from '@quorvelane/domain/permissions';
import type { ComponentProps, ComponentType, ElementType } from 'react';
import { isForLackOfRight } from '#/library/permissions/pickPrimaryReason';
import { useCan } from '#/library/permissions/useCan';
import { Button, ButtonIcon, type ButtonProps } from '../Button';
import { ShieldKeyholeIcon } from '../icons/ShieldKeyholeIcon';
import { TooltipText, WithTooltipEvenIfDisabled } from '../layers/Tooltip';
import { useIsTouch } from '../viewport';
import { type DenialEffectSpec, resolveEffect } from './denialEffects';
import { useOpenPermissionHelp } from './permissionHelpController';
import { useProtectedUiCopy } from './protectedUiCopy';
import { useIsLeftOut } from './refusedOnce';
import { useAfterStepUp } from './useAfterStepUp';

type Guard<Component> = { ability: Ability; effect?: DenialEffectSpec; as?: Component };
type Props<Component extends ElementType> = Guard<Component> & Omit<ComponentProps<Component>, keyof Guard<Component>>;

/**
 * A button for what not everybody may do. To members without the right, it or the page (`RefusedOnce`) says why.
 * `ProtectedScreen` does the same for a whole screen, `useMenuItemProtectProps` for an item of a menu. Abilities are
 * listed in `abilityRegistry.ts`. The server judges for itself, and `sameAnswers.test.ts` names every difference.
 *
 *     <ProtectedButton ability={{ on: 'patients', action: 'add' }} onPress={add}>
 *       <ButtonText>إضافة مريض</ButtonText>
 *     </ProtectedButton>
 */
export function ProtectedButton<Component extends ElementType = typeof Button>({
  ability,
  effect,
  as,
  ...given
}: Props<Component>) {
  const Control = (as ?? Button) as ComponentType<ButtonProps & { disabled?: boolean }>;
  const props = given as unknown as ButtonProps;
  const { ok, reasons } = useCan(ability);
  const isTouch = useIsTouch();
  const copy = useProtectedUiCopy();
  const openHelp = useOpenPermissionHelp();
  const afterStepUp = useAfterStepUp(reasons);
  const isLeftOut = useIsLeftOut(!ok && isForLackOfRight(reasons));
  if (ok) return <Control {...props} />;
  if (isLeftOut) return null;

  switch (resolveEffect(effect, reasons, isTouch)) {
    case 'hide':
      return null;
    case 'step-up':
      return (
        <Control {...props} onPress={(event) => void afterStepUp(() => props.onPress?.(event))}>
          {props.children}
          <ButtonIcon as={ShieldKeyholeIcon} />
        </Control>
      );
    case 'explain':
      return <Control {...props} onPress={() => openHelp({ reasons, trigger: 'button' })} />;
    case 'deny':
      return <Control {...props} onPress={() => copy.alert(reasons, 'button')} />;
    default:
      return (
        <WithTooltipEvenIfDisabled
          isDisabled
          tooltipContent={() => <TooltipText>{copy.tooltip(reasons, 'button')}</TooltipText>}
        >
          {() => <Control {...props} onPress={undefined} disabled isDisabled />}
        </WithTooltipEvenIfDisabled>
      );
  }
}
