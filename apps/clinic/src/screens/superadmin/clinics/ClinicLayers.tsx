/*
 * Turns a request into the matching layer: the team's members, a ban or the end of a ban. A
 * request of null means closed, but the last one is remembered, so the layer still has its content
 * while it closes.
 */
import { useState } from 'react';
import { BanOrganizationFormLayer } from '../bans/BanOrganizationFormLayer';
import { UnbanOrganizationFormLayer } from '../bans/UnbanOrganizationFormLayer';
import { TeamMembersLayer } from './TeamMembersLayer';

export type ClinicLayerRequest = { kind: 'members' | 'ban' | 'unban'; orgId: string; orgName: string };

type Props = { layer: ClinicLayerRequest | null; onClose: () => void };

/** The requested layer about a clinic. It starts anew at each opening, and stays mounted while it closes. */
export function ClinicLayers({ layer, onClose }: Props) {
  const isOpen = layer !== null;
  const [last, setLast] = useState({ layer, isOpen, opening: 0 });
  const isOpening = isOpen && !last.isOpen;
  const shown = layer ?? last.layer;
  // Setting state while rendering makes React render again at once with the new value. By then
  // last matches the props, so the condition is false and this can't loop.
  if (last.isOpen !== isOpen || last.layer !== shown) {
    setLast({ layer: shown, isOpen, opening: last.opening + Number(isOpening) });
  }
  if (!shown) return null;

  const { kind, orgId, orgName } = shown;
  // Opening a ban raises the counter from 0 to 1. Closing keeps it at 1, so the same layer stays
  // and only isOpen changes. The next opening makes it 2, and the new key discards whatever was
  // typed before.
  const key = `${last.opening} ${kind} ${orgId}`;
  const clinic = { organizationId: orgId, organizationName: orgName };
  if (kind === 'members') return <TeamMembersLayer key={key} {...{ orgId, orgName, isOpen, onClose }} />;
  const Layer = kind === 'ban' ? BanOrganizationFormLayer : UnbanOrganizationFormLayer;
  return <Layer key={key} {...clinic} isOpen={isOpen} onClose={onClose} />;
}
