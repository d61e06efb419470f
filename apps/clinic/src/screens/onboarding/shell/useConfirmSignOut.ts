import { useConfirmDestructiveAction } from '#/components/alert/useConfirm';
import type { ReaderGender } from '#/library/user/gendered';
import { onboardingCopy } from '../onboardingCopy';

export const SIGN_OUT = 'تسجيل الخروج';

/** Asks before the user leaves the first steps, with what was typed in them. */
export const useConfirmSignOut = (onSignOut: () => unknown, gender: ReaderGender) => {
  const confirm = useConfirmDestructiveAction();
  return () =>
    confirm({
      title: SIGN_OUT,
      message: onboardingCopy(gender).signOutConfirm,
      destructiveActionLabel: SIGN_OUT,
      onDestructiveActionPress: () => void onSignOut(),
    });
};
