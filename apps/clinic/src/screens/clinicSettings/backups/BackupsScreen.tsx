import { ProtectedScreen } from '#/components/permissions/ProtectedScreen';
import { BackupsScreenBase } from './BackupsScreenBase';

/** The clinic's own copies of its data. */
export const BackupsScreen = () => (
  <ProtectedScreen ability={{ on: 'org_backups', action: 'read' }}>
    <BackupsScreenBase />
  </ProtectedScreen>
);
