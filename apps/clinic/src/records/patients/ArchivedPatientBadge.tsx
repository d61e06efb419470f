import { Badge } from '#/components/Badge';
import { ArchiveIcon } from '#/components/icons';

export const ArchivedPatientBadge = ({ className }: { className?: string }) => (
  <Badge tone="neutral" size="xs" icon={ArchiveIcon} className={className} testID="archived-patient-badge">
    مؤرشف
  </Badge>
);
