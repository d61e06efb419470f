/*
 * Shows a clinic's members in a layer whose own scrolling is off, because the panel brings a
 * scroll view and keeps its footer outside it.
 */
import { ResponsiveLayer } from '#/components/layers/ResponsiveLayer';
import { SuperadminTeamMembersPanel } from './SuperadminTeamMembersPanel';

type Props = { orgId: string; orgName?: string; isOpen: boolean; onClose: () => void };

export const TeamMembersLayer = ({ orgId, orgName, isOpen, onClose }: Props) => (
  <ResponsiveLayer
    title={orgName ? `أعضاء "${orgName}"` : 'أعضاء الفريق'}
    isOpen={isOpen}
    onClose={onClose}
    useScrollView={false}
    testID="team-members"
  >
    <SuperadminTeamMembersPanel orgId={orgId} />
  </ResponsiveLayer>
);
