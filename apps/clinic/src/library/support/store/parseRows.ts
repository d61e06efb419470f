import type { z } from 'zod';

/** Parses a list. Damaged items are dropped, so that they don't hide the others. */
export const parseRows = <Row>(
  items: unknown,
  schema: z.ZodType<Row>,
  onDrop: (index: number, message: string) => void = () => {},
): Row[] =>
  (Array.isArray(items) ? items : []).flatMap((item, index) => {
    const { success, data, error } = schema.safeParse(item);
    if (success) return [data];
    onDrop(index, error.message);
    return [];
  });
