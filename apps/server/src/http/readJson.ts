import type { Context } from 'hono';
import { HTTPException } from 'hono/http-exception';
import type { z } from 'zod';

/** The body in the given shape; anything else is refused. */
export const readJson = async <T>(c: Context, schema: z.ZodType<T>): Promise<T> => {
  const result = schema.safeParse(await c.req.json().catch(() => undefined));
  if (!result.success) throw new HTTPException(400, { message: 'Bad Request' });
  return result.data;
};
