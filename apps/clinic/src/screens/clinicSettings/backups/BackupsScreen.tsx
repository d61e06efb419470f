/*
 * Puts the backups screen behind a check for reading `org_backups`.
 */
import { ProtectedScreen } from '#/components/permissions/ProtectedScreen';
import { BackupsScreenBase } from './BackupsScreenBase';

export const BackupsScreen = () => (
  <ProtectedScreen ability={{ on: 'org_backups', action: 'read' }}>
    <BackupsScreenBase />
  </ProtectedScreen>
);
