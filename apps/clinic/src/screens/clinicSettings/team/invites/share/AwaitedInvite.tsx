/*
 * Fills the place of an invitation that can't be read locally, and explains the wait. It asks the
 * server for the invitation's code only to learn from the error whether the invitation exists; a
 * successful answer isn't used. A definite "not found" ends the wait, and otherwise the text
 * depends on the connection and on changes still to be uploaded.
 */
import { useQuery } from '@tanstack/react-query';
import MailX from 'lucide-react-native/icons/mail-x';
import { NonIdealState, stateIcon, waitingIcon } from '#/components/NonIdealState';
import { useSystemStatus } from '#/library/data/liveQueries';
import { useTRPC } from '#/library/signedIn/useTRPC';
import { INVITE_ERROR_AR } from '#/screens/clinicSettings/team/refusals/inviteErrorCopy';

const ON_ITS_WAY = { title: 'الدعوة في طريقها إلى هذا الجهاز', subtitle: 'لحظة من فضلك...' };
/** PowerSync applies nothing from the server until the device's own changes are uploaded. */
const BEHIND_CHANGES = { ...ON_ITS_WAY, subtitle: 'تُرسَل قبلها التغييرات التي حُفظت على هذا الجهاز.' };
const CUT_OFF = {
  title: 'هذه الدعوة ليست على هذا الجهاز بعد',
  subtitle: 'يلزم الاتصال بالإنترنت لإحضارها.',
};

type Props = { inviteId: string; organizationId: string; onClose: () => void };

/**
 * Shown for an invitation that isn't on the device: it may be too new, or deleted. Only the server knows which.
 */
export function AwaitedInvite({ inviteId, organizationId, onClose }: Props) {
  const { pendingUploadCount } = useSystemStatus();
  const { readCode } = useTRPC().invite;
  // With `staleTime` 0 an earlier cached answer doesn't count as fresh. Without retries a "not
  // found" is shown at once, rather than after the repeated attempts that are the query library's
  // default.
  const { error, isPaused } = useQuery(
    readCode.queryOptions({ organizationId, inviteId }, { staleTime: 0, retry: false }),
  );
  if (error?.data?.code === 'NOT_FOUND') {
    return (
      <NonIdealState
        variant="compact"
        testID="invite-gone"
        icon={stateIcon(MailX)}
        title={INVITE_ERROR_AR.notFound}
        subtitle="ربما حُذفت، أو كانت لعيادة أخرى."
        action={{ label: 'حسنًا', onPress: onClose, testID: 'invite-gone-done' }}
      />
    );
  }
  // A paused query is waiting for the network. An error without `data` carries no answer from the
  // server, so it is treated as a lost connection too, whereas an error with `data` shows that the
  // server was reached.
  const isCutOff = isPaused || (error && !error.data);
  // The lost connection takes precedence over pending uploads, since those can't finish without it
  // either.
  return (
    <NonIdealState
      variant="compact"
      testID="invite-awaited"
      icon={waitingIcon}
      {...(isCutOff ? CUT_OFF : pendingUploadCount > 0 ? BEHIND_CHANGES : ON_ITS_WAY)}
      action={{ label: 'إغلاق', variant: 'outline', action: 'secondary', onPress: onClose }}
    />
  );
}
