/*
 * Tells the user that the session has ended and offers to sign in again from where they are. The
 * count of pending uploads is worked into the message, so that it's clear that this device holds
 * changes the server doesn't have yet.
 */
import { AlertStrip } from '#/components/AlertStrip';
import { Button, ButtonText } from '#/components/Button';
import { countChanges } from '#/components/signOut/countChanges';
import { useSystemStatus } from '#/library/data/liveQueries';
import { useLocale } from '#/library/locale/LocaleProvider';
import { usePromptReauth } from '../account/usePromptReauth';

/** Shown while the session has ended: people go on working, but nothing is sent, and nothing arrives. */
export default function SessionExpiredBanner() {
  const { pendingUploadCount } = useSystemStatus();
  const { format } = useLocale().numberFormatter;
  const signInAgain = usePromptReauth();
  // Carries its own leading comma, so that the sentence reads on with or without it: with 0
  // pending changes it is empty, with 3 it names them as waiting to be sent.
  const waiting =
    pendingUploadCount > 0 ? `، وعلى هذا الجهاز ${countChanges(pendingUploadCount, format)} بانتظار الإرسال` : '';
  return (
    <AlertStrip
      level="warn"
      message={`انتهت صلاحية الجلسة${waiting}. لا يُرسل شيء ولا يصل جديد حتى تسجيل الدخول مجددًا.`}
      testID="session-expired"
      action={
        <Button size="xs" variant="outline" testID="session-expired-sign-in" onPress={signInAgain}>
          <ButtonText>تسجيل الدخول</ButtonText>
        </Button>
      }
    />
  );
}
