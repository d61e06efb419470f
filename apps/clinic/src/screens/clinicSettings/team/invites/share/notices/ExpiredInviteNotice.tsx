/*
 * Fills ShareNotice with the texts for an expired invitation, worded for the reader's gender, and
 * with one button that calls onDone.
 */
import Clock from 'lucide-react-native/icons/clock';
import type { FocusRef } from '#/components/layers/Modal.types';
import { forReader, gendered } from '#/library/user/gendered';
import { useReaderGender } from '#/library/user/useReaderGender';
import { ShareNotice } from './ShareNotice';

/**
 * Tells the user to delete the invitation and create a new one. The notice does neither itself,
 * which is why it has no second button.
 */
const START_ANEW = gendered(
  'لم يعد بالإمكان الانضمام بها. احذفها وأنشئ دعوة جديدة.',
  'لم يعد بالإمكان الانضمام بها. احذفيها وأنشئي دعوة جديدة.',
);

type Props = { initialFocusRef: FocusRef; onDone: () => void };

/** Shown instead of sharing an expired invitation, with which nobody can join. */
export const ExpiredInviteNotice = ({ initialFocusRef, onDone }: Props) => (
  <ShareNotice
    testID="invite-expired"
    icon={Clock}
    title="انتهت صلاحية هذه الدعوة"
    subtitle={forReader(START_ANEW, useReaderGender())}
    initialFocusRef={initialFocusRef}
    primary={{ label: 'حسنًا', onPress: onDone, testID: 'invite-expired-done' }}
  />
);
