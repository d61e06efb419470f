import type { AbilityReason } from '@quorvelane/domain/permissions';
import { useResponsibleParties } from '#/library/permissions/useResponsibleParties';
import { Avatar } from '../Avatar';
import { PermissionHelpContent } from './PermissionHelpContent';
import type { PermissionHelpPayload } from './protectedUiCopy';

const PermissionHelpAvatar = (person: { userId: string; name: string }) => <Avatar size="sm" {...person} />;

export type PermissionHelpBodyProps = { reasons: readonly AbilityReason[]; payload: PermissionHelpPayload };

/** Lists the members who can do what was refused, as far as the viewer may know them. */
export const ResponsiblePartiesBody = ({ reasons, payload }: PermissionHelpBodyProps) => (
  <PermissionHelpContent result={useResponsibleParties(reasons)} payload={payload} Avatar={PermissionHelpAvatar} />
);
