/**
 * The bytes that a Range header asks for, both ends included; undefined: all of them, also for what is no single range.
 *
 *     readRange('bytes=-5', 20) // { start: 15, end: 19 }
 */
export const readRange = (
  header: string | undefined,
  size: number,
): { start: number; end: number } | 'beyond' | undefined => {
  const [, from, to] = /^bytes=(\d*)-(\d*)$/.exec(header ?? '') ?? [];
  if (!from && !to) return undefined;
  const start = from ? Number(from) : Math.max(0, size - Number(to));
  const end = from && to ? Math.min(Number(to), size - 1) : size - 1;
  return start > end ? 'beyond' : { start, end };
};
