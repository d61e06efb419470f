/** Doubled slashes, and those at either end, mean nothing. */
export const segmentsOf = (key: string): string[] => {
  const segments = key.split('/').filter(Boolean);
  if (segments.some((segment) => segment === '.' || segment === '..')) throw new Error(`No key of a file: ${key}`);
  return segments;
};
