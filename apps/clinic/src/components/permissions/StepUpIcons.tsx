import type { Permission } from '@quorvelane/domain/permissions';
import { requiresStepUp } from '@quorvelane/domain/platformPermissions';
import type { ComponentType } from 'react';
import { mergeClasses } from '#/utils/mergeClasses';
import { Icon, type IconComponent } from '../Icon';
import { ShieldKeyholeIcon } from '../icons/ShieldKeyholeIcon';

type Props = {
  permission: Permission;
  className?: string;
  /** The component that renders the icon: `ButtonIcon` within a button. */
  iconComponent?: ComponentType<{ as: IconComponent; className?: string }>;
};

/** The shield after the text of a button that asks for a second factor first; renders nothing if it doesn't. */
export const StepUpButtonIcon = ({ permission, className, iconComponent: Drawn = Icon }: Props) =>
  requiresStepUp(permission) ? (
    <Drawn as={ShieldKeyholeIcon} className={mergeClasses('opacity-80', className)} />
  ) : null;

/** The same shield at the end of a menu's entry. */
export const StepUpMenuIcon = ({ permission, className }: Omit<Props, 'iconComponent'>) =>
  requiresStepUp(permission) ? (
    <Icon as={ShieldKeyholeIcon} className={mergeClasses('ms-auto size-4 text-typography-500', className)} />
  ) : null;
