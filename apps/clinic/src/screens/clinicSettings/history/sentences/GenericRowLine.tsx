/*
 * Builds the history sentence for one changed record from its table name, operation and metadata.
 * The title decides whether the noun is indefinite, definite or left out; an archive change in the
 * metadata outranks the verb for the operation, and `renderSentence` fills the chosen template.
 */
import type { AuditMetadataV2 } from '@quorvelane/domain/auditEntries';
import { getTableNameLabel } from '@quorvelane/domain/tableLabels';
import { useLocale } from '#/library/locale/LocaleProvider';
import { archiveOf } from './archiveOf';
import { COPY, type ReaderGender } from './copy';
import { titleOf } from './metadata';
import { Title } from './Name';
import { renderSentence } from './renderSentence';
import { RESOURCE_NOUNS } from './resourceNouns';

/**
 * Without the leading article, "المخبر" and "مخبر النور" both give "مخبر", so `resourceOf` can
 * compare them.
 */
const firstWord = (text: string) => text.replace(/^ال/, '').split(' ', 1)[0];

/**
 * The noun for a table's record in a sentence with or without the record's title. Null where the title begins with it:
 * "مخبر النور".
 */
export const resourceOf = (tableName: string, title: string | null): string | null => {
  // `Object.hasOwn` keeps a table name such as "constructor" from finding an inherited property.
  const noun = Object.hasOwn(RESOURCE_NOUNS, tableName) ? RESOURCE_NOUNS[tableName] : undefined;
  if (!noun) {
    const label = getTableNameLabel(tableName);
    // A label equal to the table name would show the raw name in the sentence, so the general word
    // for a record replaces it.
    return label === tableName ? COPY.someone.record : label;
  }
  if (title === null) return noun.one;
  return firstWord(title) === firstWord(noun.definite) ? null : noun.definite;
};

type Verb = 'insert' | 'update' | 'delete';

export const verbOf = (operation: string, tableName: string): Verb => {
  if (operation === 'DELETE') return 'delete';
  // For nouns marked `isOnly`, even an INSERT reads as an edit.
  const isOnly = Object.hasOwn(RESOURCE_NOUNS, tableName) && RESOURCE_NOUNS[tableName]?.isOnly;
  return operation === 'INSERT' && !isOnly ? 'insert' : 'update';
};

type Props = {
  operation: string;
  tableName: string;
  gender: ReaderGender;
  actorName: string | null;
  metadata: AuditMetadataV2;
};

/** Says who added, edited, archived or deleted a record: for tables without sentences of their own. */
export function GenericRowLine({ operation, tableName, gender, actorName, metadata }: Props) {
  const { locale } = useLocale();
  const title = titleOf(tableName, metadata, locale);
  const tokens = { resource: resourceOf(tableName, title), title: title && <Title>{title}</Title> };
  // Inserts and deletes skip this check and keep their own verbs.
  const archive = operation === 'UPDATE' && archiveOf(metadata);
  const entries = COPY.genericRow[title ? 'withTitle' : 'withoutTitle'];
  const entry = archive ? COPY.genericRow[archive] : entries[verbOf(operation, tableName)];
  return renderSentence({ gender, actorName }, entry, tokens, { title, resource: tokens.resource });
}
