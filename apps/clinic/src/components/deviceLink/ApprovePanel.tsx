/*
 * Asks the signed-in user whether the device whose code was scanned may sign in, and follows the
 * request to its end. The state from useScannedRequestApproval decides what is drawn: waiting,
 * success, refusal and error each return early, and what remains shows the requesting device with
 * the warning. Approve and reject go back to that hook, while onDone hands control to the parent
 * from the end screens.
 */
import { View } from 'react-native';
import type { DeviceLinkQrPayload } from '#/library/deviceLink/qr';
import { forReader, type ReaderGender } from '#/library/user/gendered';
import { Button, ButtonText } from '../Button';
import { Text } from '../Text';
import { LINK_PANEL_COPY } from './linkPanelCopy';
import { FINISHING, NotSignedIn, SignedInElsewhere } from './panelParts';
import { RequestingDevice } from './RequestingDevice';
import { useRefreshSignedInSessionsWhen } from './useRefreshSignedInSessionsWhen';
import { useScannedRequestApproval } from './useScannedRequestApproval';
import { Waiting } from './Waiting';

type Props = { gender: ReaderGender; payload: DeviceLinkQrPayload; onDone: () => void };

export function ApprovePanel({ gender, payload, onDone }: Props) {
  const { state, approve, reject } = useScannedRequestApproval(payload);
  // Has to stay above the early returns: hooks must run in the same order on every render, and
  // "done" is itself one of the states that return early.
  useRefreshSignedInSessionsWhen(state.status === 'done');
  if (state.status === 'loading') return <Waiting />;
  if (state.status === 'done') return <SignedInElsewhere onDone={onDone} />;
  if (state.status === 'rejected') return <NotSignedIn message="رُفض تسجيل الدخول." onBack={onDone} />;
  // The message may differ by the reader's gender, so it is resolved here and not in the hook.
  if (state.status === 'error') return <NotSignedIn message={forReader(state.message, gender)} onBack={onDone} />;
  // While approval is under way the approve button shows loading and reject is disabled, so the
  // two answers can't cross. In "finishing" both buttons give way to a waiting text.
  const isApproving = state.status === 'approving';
  return (
    <View className="gap-4">
      <Text role="heading" className="font-semibold text-lg">
        {forReader(LINK_PANEL_COPY.approveQuestion, gender)}
      </Text>
      <RequestingDevice snapshot={state.snapshot} />
      <Text className="text-sm text-typography-600">{forReader(LINK_PANEL_COPY.approveWarning, gender)}</Text>
      {state.status === 'finishing' ? (
        <Waiting text={FINISHING} />
      ) : (
        <View className="flex-row gap-2">
          <Button className="flex-1" isLoading={isApproving} testID="device-link-approve" onPress={approve}>
            <ButtonText>الموافقة</ButtonText>
          </Button>
          <Button
            className="flex-1"
            variant="outline"
            action="negative"
            isDisabled={isApproving}
            testID="device-link-reject"
            onPress={reject}
          >
            <ButtonText>رفض</ButtonText>
          </Button>
        </View>
      )}
    </View>
  );
}
