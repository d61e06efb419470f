import type { TableName } from './tables.ts';

/** Splits into words and keeps diacritics: the indexed text is already folded. */
export const TOKENIZER_NAME = 'arabic_tokenizer';
/** Finds any substring of three characters or more. */
export const TRIGRAM_TOKENIZER = 'trigram';

export type FtsDefinition = {
  /** The table whose ids a search returns. */
  tableName: TableName;
  /** Tells several indexes of one table apart. */
  suffix?: string;
  /** The rows that are indexed, when they are another table's, and their column with the id to return. */
  source?: { tableName: TableName; idColumn: string };
  columns: readonly string[];
  tokenizer?: typeof TOKENIZER_NAME | typeof TRIGRAM_TOKENIZER;
  /** Raise it whenever the definition changes: the index is then built anew. */
  version: number;
};

export const FTS_TABLES: readonly FtsDefinition[] = [
  { tableName: 'todos', columns: ['description', 'notes'], version: 4 },
  { tableName: 'patient_profiles', columns: ['first_name', 'last_name'], version: 6 },
  {
    tableName: 'patient_profiles',
    suffix: '_local_id',
    columns: ['org_local_id'],
    tokenizer: TRIGRAM_TOKENIZER,
    version: 2,
  },
  {
    tableName: 'patient_profiles',
    suffix: '_phones',
    source: { tableName: 'patient_phone_numbers', idColumn: 'patient_profile_id' },
    columns: ['value'],
    version: 2,
  },
  { tableName: 'treatments', columns: ['notes'], version: 1 },
  {
    tableName: 'treatments',
    suffix: '_notes',
    source: { tableName: 'treatment_notes', idColumn: 'treatment_id' },
    columns: ['body'],
    version: 1,
  },
  { tableName: 'patient_appointments', columns: ['notes'], version: 1 },
  { tableName: 'transactions', columns: ['notes'], version: 1 },
  { tableName: 'payment_groups', columns: ['notes'], version: 1 },
  { tableName: 'member_blocked_times', columns: ['reason'], version: 1 },
  { tableName: 'external_calendar_event_details', columns: ['title'], version: 1 },
];

export const getFtsIndexes = (tableName: string) =>
  FTS_TABLES.filter((definition) => definition.tableName === tableName);

export const ftsIndexName = ({ tableName, suffix = '' }: FtsDefinition) => `fts_${tableName}${suffix}`;

export const ftsSourceTable = ({ source, tableName }: FtsDefinition) => source?.tableName ?? tableName;
