/*
 * Leads the inviter from the question of where the invited person is to handing over the
 * invitation. Somebody nearby goes through `presence`, `install` and `handoff`; for anybody else
 * `install` is left out and the handoff is made for later. The answers are kept here rather than
 * in the steps, so they survive going back. The steps read the invitation as `useRegenerableCode`
 * returns it, so a new code reaches all of them.
 */
import { useValue } from '@legendapp/state/react';
import ChevronRight from 'lucide-react-native/icons/chevron-right';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { useSingleTaps } from '#/components/forms/appForm/useSingleTaps';
import type { FocusRef } from '#/components/layers/Modal.types';
import { LayerFooter, ResponsiveLayerScrollView } from '#/components/layers/ResponsiveLayer';
import { env$ } from '#/library/environment/environment';
import { useTracking } from '#/library/tracking/useTracking';
import { useReaderGender } from '#/library/user/useReaderGender';
import type { InviteRow } from '../inviteRow';
import type { MintedCode } from './codeState';
import { InstallStep } from './InstallStep';
import { LaterHandoff } from './LaterHandoff';
import { NearbyHandoff } from './NearbyHandoff';
import { type InviteePresence, PresenceStep } from './PresenceStep';
import type { HandoffDevice } from './resolveHandoffUrls';
import { resolveInviteShareTarget } from './resolveInviteShareTarget';
import { useCodeExpiry } from './useCodeExpiry';
import { useInvitee } from './useInvitee';
import { useRegenerableCode } from './useRegenerableCode';

/**
 * `install` is reached only by somebody nearby, so both directions of the navigation have to
 * consider `isNearby`.
 */
export type ShareFlowStep = 'presence' | 'install' | 'handoff';

/** Often enough for the ring to shrink visibly while the code is read out. */
const READ_OUT_TICK_MS = 5_000;

type Props = {
  invite: InviteRow;
  organizationId: string;
  initialFocusRef: FocusRef;
  onDone: () => void;
  /** Called with every new code. */
  onMinted?: (code: MintedCode) => void;
};

/** Shares an invitation: step by step with somebody who is present, or by a message. */
export function InviteShareFlow({ invite: given, organizationId, initialFocusRef, onDone, onMinted }: Props) {
  // From here on, `invite` is the hook's version and not the one passed in, which goes by the name
  // `given` to keep the two apart.
  const { invite, minted, regenerate, isRegenerating, failure } = useRegenerableCode(given, organizationId);
  const [step, setStep] = useState<ShareFlowStep>('presence');
  const [presence, setPresence] = useState<InviteePresence | null>(null);
  const [device, setDevice] = useState<HandoffDevice>('mobile');
  const { trackEvent } = useTracking();
  const { appBaseUrl } = useValue(env$);
  const readerGender = useReaderGender();
  const invitee = useInvitee(invite);
  const { tap, leave } = useSingleTaps();
  const { kind, formattedCode } = resolveInviteShareTarget(invite, appBaseUrl);
  // False also while nothing is chosen yet; the button that goes on is disabled until then.
  const isNearby = presence === 'nearby-mobile' || presence === 'nearby-computer';
  // An expiry time without a code isn't counted down, hence the null. The short interval applies
  // only while the code is being read out to somebody nearby; otherwise the hook's own interval is
  // used.
  const expiry = useCodeExpiry(invite.code ? invite.code_expires_at : null, {
    tickMs: step === 'handoff' && isNearby ? READ_OUT_TICK_MS : undefined,
  });

  // Also runs when `onMinted` itself changes. A caller that passes a new function at each render
  // would be told of the same code repeatedly, so the function should keep its identity.
  useEffect(() => {
    if (minted) onMinted?.(minted);
  }, [minted, onMinted]);

  const goOn = () => {
    // Leaves before the tracking and the preset below, which belong to the answer about presence.
    // The device chosen during the installation thus stays as it is.
    if (step === 'install') return setStep('handoff');
    trackEvent('team:invite_handoff_presence', { inviteId: invite.id, kind, presence });
    // Set anew each time the first step is left, so the device follows the latest answer:
    // `nearby-computer` gives `computer`, and every other answer gives `mobile`, even if the tabs
    // had been changed before.
    setDevice(presence === 'nearby-computer' ? 'computer' : 'mobile');
    setStep(isNearby ? 'install' : 'handoff');
  };
  // Mirrors `goOn`: somebody who isn't nearby never saw `install`, so going back from the handoff
  // leads straight to the first step.
  const goBack = () => setStep(step === 'handoff' && isNearby ? 'install' : 'presence');
  // Stays on the same step. The device `computer` makes `InstallStep` show an address that can be
  // typed in place of the QR code.
  const showAddress = () => {
    trackEvent('team:invite_install_qr_fallback', { inviteId: invite.id });
    setDevice('computer');
  };

  // What both kinds of handoff need. Only the nearby one also gets the formatted code, and only
  // the later one gets the choice of device and the initial focus.
  const handoff = {
    invitee,
    invite,
    expiry,
    isRegenerating,
    // The promise is dropped on purpose, as the outcome comes back through the hook: a new code in
    // `invite`, or a message in `failure`.
    onRegenerate: () => void regenerate(),
    regenerateFailure: failure,
    readerGender,
  };
  // The step is the key of the scroll view, so each step gets a new one and starts at the top
  // instead of at the previous step's scroll position.
  return (
    <>
      <ResponsiveLayerScrollView key={step} contentContainerClassName="p-4 pt-1">
        {step === 'presence' && <PresenceStep invitee={invitee} value={presence} onChange={setPresence} />}
        {step === 'install' && (
          <InstallStep
            invitee={invitee}
            device={device}
            onDeviceChange={setDevice}
            onCantScan={showAddress}
            readerGender={readerGender}
          />
        )}
        {step === 'handoff' &&
          (isNearby ? (
            <NearbyHandoff {...handoff} formattedCode={formattedCode} />
          ) : (
            <LaterHandoff {...handoff} device={device} onDeviceChange={setDevice} initialFocusRef={initialFocusRef} />
          ))}
      </ResponsiveLayerScrollView>
      <LayerFooter>
        {step !== 'presence' && (
          <Button variant="outline" action="secondary" onPress={leave(goBack)} testID="share-back">
            <ButtonIcon as={ChevronRight} />
            <ButtonText>رجوع</ButtonText>
          </Button>
        )}
        <View className="flex-1" />
        {step === 'handoff' ? (
          <Button className="min-w-28" onPress={tap(onDone)} testID="share-done">
            <ButtonText>تمّ</ButtonText>
          </Button>
        ) : (
          <Button className="min-w-28" isDisabled={!presence} onPress={leave(goOn)} testID="share-next">
            <ButtonText>التالي</ButtonText>
          </Button>
        )}
      </LayerFooter>
    </>
  );
}
