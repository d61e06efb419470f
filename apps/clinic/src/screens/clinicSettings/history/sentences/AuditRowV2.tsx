/*
 * Turns one history row into a sentence. The metadata is tidied first, with teeth numbered as the
 * clinic does, and everything after that works on the tidied copy. An update without visible
 * changes gets a fixed sentence; otherwise the table's template, or a generic one, receives the
 * operation, metadata, actor and payment share and does the rendering.
 */
import type { AuditLogRow } from '@quorvelane/domain/auditEntries';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useToothNumberingSystem } from '#/records/teeth/useToothNumberingSystem';
import { isAuditMetadataV2 } from '../labels/auditRows';
import { hasVisibleDiff } from '../model/changes';
import { type AuditGroupPayment, isPaymentShare } from '../model/groups';
import { COPY } from './copy';
import { resourceOf } from './GenericRowLine';
import { genderOfActor, tidyMetadata, titleOf } from './metadata';
import { Title } from './Name';
import { renderSentence } from './renderSentence';
import { genericTemplate, ROW_TEMPLATES } from './rowTemplates';

type Props = {
  row: AuditLogRow;
  /** Left out below a headline, which names the actor. */
  actorName?: string | null;
  /** The payment that the headline above is about, if any. */
  payment?: AuditGroupPayment | null;
};

/** One change of the clinic's data: a sentence, and the changed fields below it. */
export function AuditRowV2({ row, actorName = null, payment }: Props) {
  // Both hooks stand before the first return, because React needs them called in the same order on
  // each render.
  const { locale } = useLocale();
  const toothNumbering = useToothNumberingSystem();
  if (!isAuditMetadataV2(row.metadata)) return null;
  const { table_name: tableName, operation } = row;
  const metadata = tidyMetadata(row.metadata, toothNumbering);
  const gender = genderOfActor(metadata);

  // An update of `updated_at` alone, for example, is told as saved without any change.
  if (operation === 'UPDATE' && !hasVisibleDiff(metadata)) {
    const title = titleOf(tableName, metadata, locale);
    const entry = COPY.genericRow.noChanges[title ? 'withTitle' : 'withoutTitle'];
    const resource = resourceOf(tableName, title);
    return renderSentence(
      { gender, actorName },
      entry,
      { resource, title: title && <Title>{title}</Title> },
      { resource },
    );
  }
  // The own-property check keeps a table name from matching something inherited, such as
  // `constructor`.
  const template = Object.hasOwn(ROW_TEMPLATES, tableName) ? ROW_TEMPLATES[tableName] : undefined;
  const paymentShare = isPaymentShare(row, payment);
  return (template ?? genericTemplate(tableName))({ operation, metadata, gender, locale, actorName, paymentShare });
}
