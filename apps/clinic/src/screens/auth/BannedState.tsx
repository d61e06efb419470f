/*
 * Tells a banned user why the application is closed to them, and leaves two ways on: signing out
 * and contacting support. What signing out does is up to the caller's `onSignOut`; this component
 * shows it as busy and logs a failure.
 */
import Ban from 'lucide-react-native/icons/ban';
import { useState } from 'react';
import { View } from 'react-native';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { openSupport } from '#/components/support/openSupport';
import { createLogger } from '#/library/logging/createLogger';

const logger = createLogger('banned-state');

const BANNED_TITLE = 'قمنا بحظر حسابك';
const BANNED_SUBTITLE =
  'للمحافظة على أمان المنصة وضمان استخدام عادل لجميع المستخدمين، قمنا بحظر وصولك إلى التطبيق لمخالفتك سياسات وشروط الخدمة.\nإذا كنت تعتقد أن هذا القرار خاطئ، يمكنك التواصل مع الدعم الفنّي';

type Props = { onSignOut: () => Promise<void>; signOutLabel?: string };

/** Replaces everything that a banned account can't use any more. */
export function BannedState({ onSignOut, signOutLabel = 'تسجيل الخروج' }: Props) {
  const [isBusy, setIsBusy] = useState(false);
  // Catches a rejection, so the button's handler doesn't end in an unhandled one and the busy
  // state is reset after a failure too.
  const signOut = async () => {
    setIsBusy(true);
    try {
      await onSignOut();
    } catch (error) {
      logger.error('Failed to sign out from the ban screen', error);
    }
    // Still mounted: the user cancelled, or signing out failed. Either way they can try again.
    setIsBusy(false);
  };
  return (
    <View testID="banned-state" className="flex-1 items-center justify-center bg-background-0 px-6">
      <NonIdealState
        isPage
        testID="banned-non-ideal-state"
        icon={stateIcon(Ban)}
        title={BANNED_TITLE}
        subtitle={BANNED_SUBTITLE}
        action={{ label: signOutLabel, testID: 'banned-sign-out', isLoading: isBusy, onPress: signOut }}
        secondaryAction={{
          label: 'التواصل مع الدعم الفنّي',
          testID: 'banned-contact-support',
          // The wrapper keeps whatever the button passes to its handler, such as a press event,
          // from reaching `openSupport` as an argument.
          onPress: () => openSupport(),
        }}
      />
    </View>
  );
}
