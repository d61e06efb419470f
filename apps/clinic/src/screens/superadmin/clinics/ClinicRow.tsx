/*
 * Shows a clinic as a row that hands the whole clinic back when pressed. The line below the name
 * leaves out an owner or city that is missing.
 */
import type { ClinicHit } from '@quorvelane/superadmin-db/answers';
import Hospital from 'lucide-react-native/icons/hospital';
import { ClinicListItem } from './ClinicListItem';

/**
 * A clinic from a search, with its id under the name orgId.
 */
export type TeamClinic = { orgId: string } & Omit<ClinicHit, 'id'>;

type Props = { clinic: TeamClinic; onSelect: (clinic: TeamClinic) => void; variant?: 'odd' | 'even' };

/** A clinic whose team can be opened. */
export const ClinicRow = ({ clinic, onSelect, variant }: Props) => (
  <ClinicListItem
    icon={Hospital}
    name={clinic.name}
    sub={['إدارة أعضاء الفريق', clinic.ownerName, clinic.city].filter(Boolean).join(' · ')}
    onPress={() => onSelect(clinic)}
    variant={variant}
    testID={`clinic-row-${clinic.orgId}`}
  />
);
