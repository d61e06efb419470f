import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import type { DescribeFilter } from './ExportConfig';

/** Describers by the names of their filters. */
export type FilterDescribers = Readonly<Record<string, DescribeFilter<never> | null>>;

type Options = {
  describers: FilterDescribers;
  filters: object;
  db: Kysely<ClinicDatabase>;
  organizationId: string;
};

const isSet = (value: unknown) => value != null && value !== false && !(Array.isArray(value) && value.length === 0);

/** Describes the filters of a list that are set, a line for each. */
export const describeFilters = async ({ describers, filters, db, organizationId }: Options) => {
  const values = new Map<string, unknown>(Object.entries(filters));
  const lines: string[] = [];
  for (const [key, describe] of Object.entries(describers)) {
    const value = values.get(key);
    if (!isSet(value)) continue;
    const line = await describe?.(value as never, db, organizationId);
    if (line) lines.push(line);
  }
  return lines;
};
