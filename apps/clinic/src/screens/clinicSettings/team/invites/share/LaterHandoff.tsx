/*
 * Previews the message for an invited person who is elsewhere and offers the ways to send it. The
 * invitation, the device and the base addresses go into `resolveInviteShareTarget`, and its
 * message feeds both the preview and the share actions, so the two agree. The caller owns the
 * device, the expiry and the request for a new code; this component only reports changes and
 * presses.
 */
import { useValue } from '@legendapp/state/react';
import { View } from 'react-native';
import type { FocusRef } from '#/components/layers/Modal.types';
import { Text } from '#/components/Text';
import { env$ } from '#/library/environment/environment';
import type { ReaderGender } from '#/library/user/gendered';
import type { InviteRow } from '../inviteRow';
import { CodeExpiryNote } from './CodeExpiryNote';
import type { CodeExpiry } from './computeCodeExpiry';
import { DeviceTabs } from './DeviceTabs';
import { NewCodeButton } from './NewCodeButton';
import type { HandoffDevice } from './resolveHandoffUrls';
import { resolveInviteShareTarget } from './resolveInviteShareTarget';
import { ShareActions } from './ShareActions';
import { useHandoffUrls } from './useHandoffUrls';
import type { Invitee } from './useInvitee';
import { useInviteShareActions } from './useInviteShareActions';

type Props = {
  invitee: Invitee;
  invite: InviteRow;
  device: HandoffDevice;
  onDeviceChange: (device: HandoffDevice) => void;
  expiry: CodeExpiry;
  isRegenerating: boolean;
  onRegenerate: () => void;
  /**
   * Reaches the screen only through `CodeExpiryNote`, so it is shown for an invitation by code and
   * no other kind.
   */
  regenerateFailure?: string;
  readerGender: ReaderGender;
  initialFocusRef: FocusRef;
};

/** The message for an invited person who is elsewhere, and the ways to send it. */
export function LaterHandoff({
  invitee: { ref, g },
  invite,
  device,
  onDeviceChange,
  expiry,
  isRegenerating,
  onRegenerate,
  regenerateFailure,
  readerGender,
  initialFocusRef,
}: Props) {
  // Subscribes to the environment, so a changed base address gives a new message and url.
  const { appBaseUrl } = useValue(env$);
  const urls = useHandoffUrls();
  const { message, url, kind } = resolveInviteShareTarget(invite, appBaseUrl, { device, ...urls });
  // Called even when the buttons are hidden below, because hooks must run in the same order on
  // each render.
  const actions = useInviteShareActions({ message, url, inviteId: invite.id, kind });
  // Only a code is subject to `expiry`. Once it has expired, the message and its buttons
  // disappear, so a dead code can't be sent, while the note and the button for a new code stay.
  // For another kind, the message stays even if `expiry.isExpired` is true.
  const isCode = kind === 'code';
  return (
    <View className="gap-3">
      <View className="flex-row flex-wrap items-center justify-between gap-2">
        <Text className="shrink">{`${ref} ${g('يستخدم', 'تستخدم')}`}</Text>
        <DeviceTabs value={device} onChange={onDeviceChange} className="ms-auto" />
      </View>
      {!(isCode && expiry.isExpired) && (
        <>
          <Text className="text-sm text-typography-500">هذه هي الرسالة التي ستُرسَل:</Text>
          <View className="rounded-lg border border-outline-200 p-3">
            <Text selectable testID="invite-message" className="text-sm">
              {message}
            </Text>
          </View>
          <ShareActions {...actions} initialFocusRef={initialFocusRef} />
        </>
      )}
      {isCode && (
        <>
          <CodeExpiryNote expiry={expiry} regenerateFailure={regenerateFailure} readerGender={readerGender} />
          <View className="self-center">
            <NewCodeButton isExpired={expiry.isExpired} isRegenerating={isRegenerating} onRegenerate={onRegenerate} />
          </View>
        </>
      )}
    </View>
  );
}
