import type { AuditLogRow } from '@quorvelane/domain/auditEntries';
import { LegacyAuditRow } from './LegacyAuditRow';
import { isAuditMetadataV2 } from './labels/auditRows';
import type { AuditGroupPayment } from './model/groups';
import { AuditRowV2 } from './sentences/AuditRowV2';

type Props = { row: AuditLogRow; actorName?: string | null; payment?: AuditGroupPayment };

/** One change: a sentence, or the plain values for entries of the older format. */
export const AuditRow = ({ row, actorName, payment }: Props) =>
  isAuditMetadataV2(row.metadata) ? (
    <AuditRowV2 row={row} actorName={actorName} payment={payment} />
  ) : (
    <LegacyAuditRow row={row} actorName={actorName} />
  );
