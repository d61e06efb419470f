/*
 * Lets the user create the missing code of an invitation and passes it on to the parent. A press
 * runs regenerate from useRegenerableCode; once the hook's invitation carries a code and its
 * expiry, an effect reports both through onMinted. A failure appears as an alert below the text,
 * and the button stays there for another attempt.
 */
import KeyRound from 'lucide-react-native/icons/key-round';
import { useEffect } from 'react';
import type { FocusRef } from '#/components/layers/Modal.types';
import { Text } from '#/components/Text';
import { forReader, gendered } from '#/library/user/gendered';
import { useReaderGender } from '#/library/user/useReaderGender';
import type { InviteRow } from '#/screens/clinicSettings/team/invites/inviteRow';
import type { MintedCode } from '../codeState';
import { useRegenerableCode } from '../useRegenerableCode';
import { ShareNotice } from './ShareNotice';

/**
 * The two hours are written out in the text, so it has to change together with INVITE_CODE_TTL_MS.
 */
const MAKE_ONE = gendered(
  'أنشئ رمزًا لتتمكّن من مشاركة الدعوة. يصلح الرمز لساعتين.',
  'أنشئي رمزًا لتتمكّني من مشاركة الدعوة. يصلح الرمز لساعتين.',
);

type Props = {
  invite: InviteRow;
  organizationId: string;
  initialFocusRef: FocusRef;
  onDone: () => void;
  onMinted: (code: MintedCode) => void;
};

/** Shown for an invitation by code that has no code yet, with a button to create one. */
export function AwaitingCodeShare({ invite: given, organizationId, initialFocusRef, onDone, onMinted }: Props) {
  // The prop is renamed so that the rest of the component reads the hook's invitation, which can
  // have the new code, and not the one that was passed in.
  const { invite, regenerate, isRegenerating, failure } = useRegenerableCode(given, organizationId);
  const { code, code_expires_at: codeExpiresAt } = invite;
  const gender = useReaderGender();
  useEffect(() => {
    // Waits for both values, since a MintedCode needs its expiry too. The effect also depends on
    // onMinted: a parent that passes a new function on each render gets the same code reported
    // again.
    if (code && codeExpiresAt) onMinted({ code, codeExpiresAt });
  }, [code, codeExpiresAt, onMinted]);
  return (
    <ShareNotice
      testID="invite-awaiting-code"
      icon={KeyRound}
      title="لا يوجد رمز لهذه الدعوة بعد"
      subtitle={forReader(MAKE_ONE, gender)}
      initialFocusRef={initialFocusRef}
      primary={{
        label: isRegenerating ? 'جارٍ الإنشاء...' : 'رمز جديد',
        onPress: () => void regenerate(),
        isLoading: isRegenerating,
        testID: 'invite-awaiting-code-regenerate',
      }}
      secondary={{ label: 'إلغاء', onPress: onDone, testID: 'invite-awaiting-code-done' }}
    >
      {failure && (
        <Text role="alert" testID="invite-awaiting-code-error" className="text-center text-error-600 text-sm">
          {failure}
        </Text>
      )}
    </ShareNotice>
  );
}
