import { Text } from '#/components/Text';
import { usePlatformCan } from '#/library/permissions/platformPermissionChecker';
import { CLINICS_IN_SIGHT } from '../users/clinicsInSight';

/** Tells operators who don't see all clinics why one may be missing. */
export const ClinicsInSightNote = () =>
  usePlatformCan()({ on: 'organizations', action: 'read_all' }) ? null : (
    <Text className="px-4 pb-3 text-start text-typography-500 text-xs">{CLINICS_IN_SIGHT}</Text>
  );
