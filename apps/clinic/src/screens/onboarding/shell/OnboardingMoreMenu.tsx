import LogOut from 'lucide-react-native/icons/log-out';
import Menu from 'lucide-react-native/icons/menu';
import { useConfirmDestructiveAction } from '#/components/alert/useConfirm';
import { IconButton } from '#/components/IconButton';
import { ResponsiveMenu } from '#/components/layers/ResponsiveMenu';
import type { ReaderGender } from '#/library/user/gendered';
import { onboardingCopy } from '../onboardingCopy';

const SIGN_OUT = 'تسجيل الخروج';

type Props = { onSignOut: () => unknown; gender: ReaderGender };

/** A menu for signing out, for users who signed in with the wrong account. */
export function OnboardingMoreMenu({ onSignOut, gender }: Props) {
  const confirm = useConfirmDestructiveAction();
  const confirmSignOut = () =>
    confirm({
      title: SIGN_OUT,
      message: onboardingCopy(gender).signOutConfirm,
      destructiveActionLabel: SIGN_OUT,
      onDestructiveActionPress: () => void onSignOut(),
    });
  return (
    <ResponsiveMenu
      label="المزيد"
      placement="bottom left"
      offset={5}
      trigger={(trigger) => <IconButton icon={Menu} label="المزيد" look="row" testID="onboarding-more" {...trigger} />}
    >
      {({ Item, Icon, Label }) => (
        <Item textValue={SIGN_OUT} isDestructive testID="onboarding-sign-out" onPress={confirmSignOut}>
          <Icon as={LogOut} />
          <Label>{SIGN_OUT}</Label>
        </Item>
      )}
    </ResponsiveMenu>
  );
}
