/*
 * Explains that an invitation needs no more sharing because it has been answered. The state picks
 * the title, subtitle and icon, which go to ShareNotice with a single button that calls onDone.
 */
import MailX from 'lucide-react-native/icons/mail-x';
import UserCheck from 'lucide-react-native/icons/user-check';
import type { FocusRef } from '#/components/layers/Modal.types';
import type { InviteRow } from '#/screens/clinicSettings/team/invites/inviteRow';
import type { AnsweredInviteState } from '../codeState';
import { useInvitee } from '../useInvitee';
import { ShareNotice } from './ShareNotice';

/**
 * "answered" is for an answer whose outcome isn't known here, so its text names both outcomes and
 * points to the list. The Record type makes a new state fail to compile until it has a text.
 */
const subtitles: Record<AnsweredInviteState, string> = {
  accepted: 'قُبلت هذه الدعوة، فلا حاجة لمشاركتها.',
  declined: 'رُفضت هذه الدعوة أو أُغلقت، فلم يعد بالإمكان مشاركتها.',
  answered: 'قُبلت هذه الدعوة أو رُفضت للتو، فلم يعد بالإمكان مشاركتها. ستظهر حالتها في قائمة الدعوات بعد قليل.',
};

type Props = { state: AnsweredInviteState; invite: InviteRow; initialFocusRef: FocusRef; onDone: () => void };

export function AnsweredInviteNotice({ state, invite, initialFocusRef, onDone }: Props) {
  const { ref, g } = useInvitee(invite);
  // Built during rendering because the accepted title needs the invited person's name form and
  // gender from useInvitee.
  const titles: Record<AnsweredInviteState, string> = {
    accepted: `${g('انضمّ', 'انضمّت')} ${ref} إلى العيادة`,
    declined: 'لم تعد هذه الدعوة قائمة',
    answered: 'أُجيب عن هذه الدعوة',
  };
  return (
    <ShareNotice
      testID={`invite-answered-${state}`}
      icon={state === 'declined' ? MailX : UserCheck}
      title={titles[state]}
      subtitle={subtitles[state]}
      initialFocusRef={initialFocusRef}
      primary={{ label: 'حسنًا', onPress: onDone, testID: 'invite-answered-done' }}
    />
  );
}
