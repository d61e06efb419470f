/*
 * Shows a code that a phone scans to be signed in, then has the user confirm the phone by picking
 * the matching number. The state from useInvite drives it: the code is shown first, and once a
 * device has answered, its details appear with the number choices. Picking a number is the
 * approval, as it goes straight to approve; there is no separate approve button. Success and
 * errors end in the shared end screens, and an error also offers a restart.
 */
import { View } from 'react-native';
import { useLocale } from '#/library/locale/LocaleProvider';
import { forReader, type ReaderGender } from '#/library/user/gendered';
import { BrandedQrCode } from '../BrandedQrCode';
import { Button, ButtonText } from '../Button';
import { Text } from '../Text';
import { LINK_PANEL_COPY } from './linkPanelCopy';
import { FINISHING, NotSignedIn, SignedInElsewhere } from './panelParts';
import { RequestingDevice } from './RequestingDevice';
import { useInvite } from './useInvite';
import { useRefreshSignedInSessionsWhen } from './useRefreshSignedInSessionsWhen';
import { Waiting } from './Waiting';

/**
 * The parent owns attempt and raises it in onRestart; this panel just hands it to useInvite.
 * onDone serves as the way out from every state that has a button for it, including back and
 * reject.
 */
type Props = { gender: ReaderGender; attempt: number; onRestart: () => void; onDone: () => void };

export function InvitePanel({ gender, attempt, onRestart, onDone }: Props) {
  // Used for display alone: a choice is converted to a number and written in the locale's digits,
  // while approve receives the choice as it came.
  const { numberFormatter } = useLocale();
  const { state, approve } = useInvite(attempt);
  // Called before the first return, since a hook placed after it would be skipped in some renders
  // and break React's hook order.
  useRefreshSignedInSessionsWhen(state.status === 'done');
  if (state.status === 'loading') return <Waiting />;
  if (state.status === 'done') return <SignedInElsewhere onDone={onDone} />;
  if (state.status === 'error') {
    // Here the user can go back or ask for a new attempt, unlike in ApprovePanel, where an error
    // offers no restart.
    return <NotSignedIn message={forReader(state.message, gender)} onBack={onDone} onRestart={onRestart} />;
  }
  // No snapshot is read in this state, so the requesting device is not shown until the state moves
  // on.
  if (state.status === 'showing') {
    return (
      <View className="gap-4">
        <Text>{forReader(LINK_PANEL_COPY.inviteInstruction, gender)}</Text>
        <BrandedQrCode value={state.qrValue} size={232} label="رمز ربط الهاتف" testID="device-link-invite-qr" />
        <Button variant="outline" action="secondary" onPress={onDone}>
          <ButtonText>رجوع</ButtonText>
        </Button>
      </View>
    );
  }
  // The remaining states share this layout because they all have a snapshot. During "approving"
  // the number buttons are disabled, so a second number can't be sent; in "finishing" they are
  // replaced by a waiting text. If the snapshot has no matchChoices, no number is drawn and
  // rejecting is the one button left.
  return (
    <View className="gap-4">
      <RequestingDevice snapshot={state.snapshot} />
      <Text className="text-sm text-typography-600">{forReader(LINK_PANEL_COPY.approveWarning, gender)}</Text>
      {state.status === 'finishing' ? (
        <Waiting text={FINISHING} />
      ) : (
        <>
          <Text role="heading" className="font-semibold">
            {forReader(LINK_PANEL_COPY.matchQuestion, gender)}
          </Text>
          <View className="flex-row gap-2">
            {state.snapshot.matchChoices?.map((choice) => (
              <Button
                key={choice}
                size="lg"
                variant="outline"
                className="flex-1"
                isDisabled={state.status === 'approving'}
                testID={`device-link-match-${choice}`}
                onPress={() => approve(choice)}
              >
                <ButtonText className="font-bold text-xl">{numberFormatter.format(Number(choice))}</ButtonText>
              </Button>
            ))}
          </View>
          <Button variant="outline" action="negative" testID="device-link-reject" onPress={onDone}>
            <ButtonText>ليس هاتفي، رفض</ButtonText>
          </Button>
        </>
      )}
    </View>
  );
}
