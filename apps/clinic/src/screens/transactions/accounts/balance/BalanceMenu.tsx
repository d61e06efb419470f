/*
 * Wraps a responsive menu whose trigger is an icon button with three dots. The entries come from
 * the caller as `children`, and the trigger's props are spread first, so the button's own settings
 * win.
 */
import EllipsisVertical from 'lucide-react-native/icons/ellipsis-vertical';
import type { ComponentProps } from 'react';
import { IconButton } from '#/components/IconButton';
import { ResponsiveMenu } from '#/components/layers/ResponsiveMenu';

/**
 * `testID` goes to the button that opens the menu, not to the menu itself.
 */
type Props = Pick<ComponentProps<typeof ResponsiveMenu>, 'children'> & { testID: string };

/** The menu beside an account's balance, which changes how that is calculated. */
export const BalanceMenu = ({ children, testID }: Props) => (
  <ResponsiveMenu
    placement="bottom left"
    trigger={(trigger) => (
      <IconButton {...trigger} icon={EllipsisVertical} label="خيارات" className="-my-2 me-2" testID={testID} />
    )}
  >
    {children}
  </ResponsiveMenu>
);
