/**
 * A row's values for the upload. The server knows each column's kind and reads SQLite's values, such as booleans as 1
 * and 0. Only undefined must become null, since JSON leaves it out.
 */
export const adaptSqliteRecordForSupabaseUpload = (value: Record<string, unknown>, _previous: null) =>
  Object.fromEntries(Object.entries(value).map(([column, stored]) => [column, stored ?? null]));
