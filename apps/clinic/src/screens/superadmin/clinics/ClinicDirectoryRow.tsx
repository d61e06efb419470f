/*
 * Draws one clinic of the directory as a row that opens its page, with its owner below the name
 * and a badge if it is a simulation.
 */
import type { DirectoryClinic } from '@quorvelane/superadmin-db/answers';
import Hospital from 'lucide-react-native/icons/hospital';
import { Badge } from '#/components/Badge';
import { Icon } from '#/components/Icon';
import { ListDetailItem } from '#/components/lists/ListDetailItem';

/** Labels of clinics without real patients. */
const SIMULATIONS: Readonly<Record<string, string>> = {
  copy: 'عيادة مستنسخة',
  demo: 'عيادة عرض',
  seed: 'بيانات تطوير',
};

type Props = {
  clinic: DirectoryClinic;
  /**
   * Whether the line below the name may also say who opened the clinic. The directory passes its
   * read_all permission here.
   */
  showOnboarder: boolean;
  onOpen: (clinic: DirectoryClinic) => void;
  variant?: 'odd' | 'even';
};

export function ClinicDirectoryRow({ clinic, showOnboarder, onOpen, variant }: Props) {
  const { id, name, simulation, owner, onboardedBy } = clinic;
  // Undefined for a clinic without a simulation, or with a kind that the table lacks, and then
  // there is no badge.
  const label = SIMULATIONS[simulation ?? ''];
  // Parts that are missing or not allowed are filtered out before joining, so no separator is left
  // over. An owner alone gives just the owner.
  const details = [
    owner?.name && `المالك: ${owner.name}`,
    showOnboarder && onboardedBy?.name && `أنشأها: ${onboardedBy.name}`,
  ];
  return (
    <ListDetailItem
      variant={variant}
      media={<Icon as={Hospital} className="size-5 text-typography-600" />}
      main={name}
      sub={details.filter(Boolean).join(' · ')}
      side={label && <Badge tone="info">{label}</Badge>}
      navigates
      onPress={() => onOpen(clinic)}
      testID={`directory-clinic-${id}`}
    />
  );
}
