/*
 * Runs the signing in of another device as a small state machine held in one step value. The menu
 * offers a single way in, picked by whether there is a back camera: scanning leads on to approval
 * with the scanned payload, and inviting shows a code for a phone to scan. The child panels don't
 * change the step themselves; they report through callbacks, and leaving any of them leads back to
 * the menu.
 */
import ScanQrCode from 'lucide-react-native/icons/scan-qr-code';
import { useState } from 'react';
import { View } from 'react-native';
import type { DeviceLinkQrPayload } from '#/library/deviceLink/qr';
import { forReader, type ReaderGender } from '#/library/user/gendered';
import { useReaderGender } from '#/library/user/useReaderGender';
import { Button, ButtonIcon, ButtonText } from '../Button';
import { useHasBackCamera } from '../camera/cameraQueries';
import { IconTile } from '../IconTile';
import { QrCodeIcon } from '../icons/QrCodeIcon';
import { ListDetailItem } from '../lists/ListDetailItem';
import { Text } from '../Text';
import { ApprovePanel } from './ApprovePanel';
import { CodeScanner } from './CodeScanner';
import { InvitePanel } from './InvitePanel';
import { LINK_PANEL_COPY } from './linkPanelCopy';
import { Waiting } from './Waiting';

/**
 * Each step carries just the data its panel needs, so approval can't be reached without a scanned
 * payload.
 */
type Step =
  | { kind: 'menu' }
  | { kind: 'scan' }
  | { kind: 'approve'; payload: DeviceLinkQrPayload }
  | { kind: 'invite'; attempt: number };

/**
 * Typed as the whole union, so that the state started from it can also hold the other steps.
 */
const MENU: Step = { kind: 'menu' };

/** Signs in another device: by scanning its code, or without a camera by showing a code that it scans. */
export function DeviceLinkPanel({ menu = 'list' }: { menu?: 'list' | 'button' }) {
  const gender = useReaderGender();
  const [step, setStep] = useState(MENU);
  const toMenu = () => setStep(MENU);
  // Returned without the wrapper below, whose padding is meant for the later steps and is added in
  // the list look alone.
  if (step.kind === 'menu') return <Menu look={menu} gender={gender} onChoose={setStep} />;
  return (
    <View className={menu === 'list' ? 'p-4' : undefined}>
      {step.kind === 'scan' && (
        <View className="gap-4">
          <Text>{forReader(LINK_PANEL_COPY.scanInstruction, gender)}</Text>
          <CodeScanner
            expected="new_device"
            gender={gender}
            cameraTitle={forReader(LINK_PANEL_COPY.cameraTitle, gender)}
            testID="linked-devices-scanner"
            onScanned={(payload) => setStep({ kind: 'approve', payload })}
          />
          <Button variant="outline" action="secondary" onPress={toMenu}>
            <ButtonText>رجوع</ButtonText>
          </Button>
        </View>
      )}
      {step.kind === 'approve' && <ApprovePanel gender={gender} payload={step.payload} onDone={toMenu} />}
      {step.kind === 'invite' && (
        <InvitePanel
          gender={gender}
          attempt={step.attempt}
          onRestart={() => setStep({ kind: 'invite', attempt: step.attempt + 1 })}
          onDone={toMenu}
        />
      )}
    </View>
  );
}

/**
 * onChoose takes the complete next step and is the parent's state setter, so the menu decides
 * which flow begins.
 */
type MenuProps = { look: 'list' | 'button'; gender: ReaderGender; onChoose: (step: Step) => void };

function Menu({ look, gender, onChoose }: MenuProps) {
  const hasBackCamera = useHasBackCamera();
  // Undefined means that the camera question is still open. Without this return it would count as
  // "no camera" and the invite entry would show for a moment before the scan entry replaced it.
  if (hasBackCamera === undefined) return <Waiting />;
  // Test id, icon, next step and texts are chosen together, so the two looks below can't mix parts
  // of both ways. With a camera the step is "scan"; without one it is "invite" with attempt 0.
  const way = hasBackCamera
    ? {
        testID: 'linked-devices-scan',
        icon: ScanQrCode,
        step: { kind: 'scan' } as const,
        label: look === 'list' ? 'مسح رمز QR' : forReader(LINK_PANEL_COPY.scanButton, gender),
        sub: 'لتسجيل الدخول على جهاز آخر يعرض رمز QR',
      }
    : {
        testID: 'linked-devices-invite',
        icon: QrCodeIcon,
        step: { kind: 'invite', attempt: 0 } as const,
        label: 'ربط هاتف',
        sub: forReader(LINK_PANEL_COPY.invitePhoneSub, gender),
      };
  const open = () => onChoose(way.step);
  // Both looks open the same step; the button look has no room for the sub text and leaves it out.
  return look === 'list' ? (
    <ListDetailItem
      testID={way.testID}
      media={<IconTile icon={way.icon} />}
      main={way.label}
      sub={way.sub}
      navigates
      onPress={open}
    />
  ) : (
    <Button size="lg" variant="outline" className="w-full" testID={way.testID} onPress={open}>
      <ButtonIcon as={way.icon} />
      <ButtonText>{way.label}</ButtonText>
    </Button>
  );
}
