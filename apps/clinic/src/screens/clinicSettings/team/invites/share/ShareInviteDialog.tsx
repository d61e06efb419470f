/*
 * Puts the sharing of one invitation into a responsive layer. While the invitation is missing, the
 * layer holds the `awaited` content instead, and it switches to `InviteShareSurface` as soon as
 * the row arrives.
 */
import { type ReactNode, useRef } from 'react';
import type { FocusRef } from '#/components/layers/Modal.types';
import { ResponsiveLayer, ResponsiveLayerScrollView } from '#/components/layers/ResponsiveLayer';
import type { OpenState } from '#/components/layers/useOpenState';
import type { InviteRow } from '../inviteRow';
import { InviteShareSurface } from './InviteShareSurface';

type Props = OpenState & {
  invite: InviteRow | undefined;
  organizationId: string;
  finalFocusRef: FocusRef;
  /** Shown in the sheet until the invitation is on the device. */
  awaited?: ReactNode;
  onClose: () => void;
};

/**
 * What remains in `layer` is the open state and `onClose`, which also serves as the surface's
 * `onDone`.
 */
export function ShareInviteDialog({ invite, organizationId, finalFocusRef, awaited, ...layer }: Props) {
  // Shared by the layer, which gets it as its initial focus, and the surface, which passes it down
  // to its content.
  const initialFocusRef = useRef(null);
  if (!invite && !awaited) return null;
  return (
    <ResponsiveLayer
      {...layer}
      title="مشاركة الدعوة"
      size="lg"
      initialFocusRef={initialFocusRef}
      finalFocusRef={finalFocusRef}
      // The content scrolls by itself, above the buttons.
      useScrollView={false}
    >
      {invite ? (
        <InviteShareSurface
          invite={invite}
          organizationId={organizationId}
          initialFocusRef={initialFocusRef}
          onDone={layer.onClose}
        />
      ) : (
        <ResponsiveLayerScrollView contentContainerClassName="px-4 pt-1 pb-6">{awaited}</ResponsiveLayerScrollView>
      )}
    </ResponsiveLayer>
  );
}
