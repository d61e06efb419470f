import { createLogger } from '../logging/createLogger';

const logger = createLogger('tracking');

/**
 * Properties whose values are words of this code, such as the name of a list, and never what somebody typed. A text
 * property that isn't entered here is dropped.
 */
const WORDS: ReadonlySet<string> = new Set([
  'app_stats_source',
  'basis',
  'color',
  'currency',
  'dataScale',
  'db_precision',
  'direction',
  'effective_type',
  'filter',
  'fromKind',
  'kind',
  'list',
  'method',
  'mimeType',
  'mode',
  'originalCurrency',
  'outcome',
  'platform',
  'presence',
  'provider',
  'reason',
  'role',
  'scope',
  'side',
  'sortKey',
  'source',
  'status',
  'surface',
  'tier',
  'toKind',
  'via',
  'walletKind',
]);
/** A word of this code, a kind of network ("4g") or a colour ("#2563a8"). */
const WORD = /^(\dg|#[\da-f]{6}|[a-z][\w./:+-]{0,79})$/i;
const ID = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i;

const isHarmless = (event: string, key: string, value: unknown) => {
  if (typeof value !== 'string') return value === null || typeof value === 'boolean' || typeof value === 'number';
  // `name` is that of a query in these events; in others it may be a person's.
  const isWord = WORDS.has(key) || (key === 'name' && event.startsWith('perf:'));
  return ID.test(value) || (isWord && WORD.test(value));
};

/**
 * The properties of an event that may leave the device: numbers, booleans, ids, and words of this code. Names, notes,
 * phone numbers and searches are dropped, whatever a screen hands over.
 */
export const harmlessProperties = (event: string, properties: Readonly<Record<string, unknown>>) =>
  Object.fromEntries(
    Object.entries(properties).filter(([key, value]) => {
      const mayLeave = value !== undefined && isHarmless(event, key, value);
      if (!mayLeave && value !== undefined) logger.warn(`"${key}" of "${event}" stays on the device`);
      return mayLeave;
    }),
  );
