/**
 * A row's values as the server takes them. It knows each column's kind and reads what SQLite stores, booleans
 * as 1 and 0, lists as JSON text; only a column without a value needs a word that survives the way.
 */
export const adaptSqliteRecordForSupabaseUpload = (value: Record<string, unknown>, _previous: null) =>
  Object.fromEntries(Object.entries(value).map(([column, stored]) => [column, stored ?? null]));
