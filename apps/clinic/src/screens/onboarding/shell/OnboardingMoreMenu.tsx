/*
 * Shows a menu with one or two destructive entries at the top of the first steps. Signing out goes
 * through `useConfirmSignOut`, so pressing that entry only opens the question, and `onSignOut`
 * runs from the dialog's destructive button. Deleting the account has no such detour here: the
 * entry calls `onDeleteAccount` directly and is left out when no callback is given.
 */
import LogOut from 'lucide-react-native/icons/log-out';
import Menu from 'lucide-react-native/icons/menu';
import UserX from 'lucide-react-native/icons/user-x';
import { IconButton } from '#/components/IconButton';
import { ResponsiveMenu } from '#/components/layers/ResponsiveMenu';
import type { ReaderGender } from '#/library/user/gendered';
import { SIGN_OUT, useConfirmSignOut } from './useConfirmSignOut';

const DELETE_ACCOUNT = 'حذف هذا الحساب';

type Props = {
  /**
   * Its result is dropped, so a failure has to be handled inside the callback.
   */
  onSignOut: () => unknown;
  /** Asks by itself. Absent where the account can't be deleted from here. */
  onDeleteAccount?: () => unknown;
  gender: ReaderGender;
};

/** A menu for signing out, for users who signed in with the wrong account. */
export function OnboardingMoreMenu({ onSignOut, onDeleteAccount, gender }: Props) {
  const confirmSignOut = useConfirmSignOut(onSignOut, gender);
  return (
    <ResponsiveMenu
      label="المزيد"
      placement="bottom left"
      offset={5}
      trigger={(trigger) => <IconButton icon={Menu} label="المزيد" look="row" testID="onboarding-more" {...trigger} />}
    >
      {({ Item, Icon, Label }) => (
        <>
          <Item textValue={SIGN_OUT} isDestructive testID="onboarding-sign-out" onPress={confirmSignOut}>
            <Icon as={LogOut} />
            <Label>{SIGN_OUT}</Label>
          </Item>
          {onDeleteAccount && (
            <Item
              textValue={DELETE_ACCOUNT}
              isDestructive
              testID="onboarding-delete-account"
              onPress={() => void onDeleteAccount()}
            >
              <Icon as={UserX} />
              <Label>{DELETE_ACCOUNT}</Label>
            </Item>
          )}
        </>
      )}
    </ResponsiveMenu>
  );
}
