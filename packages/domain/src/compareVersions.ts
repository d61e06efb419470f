const numbersOf = (version: string) =>
  version
    .replace(/[-+].*$/s, '')
    .split('.')
    .map((part) => Number.parseInt(part, 10) || 0);

/** Below, at or above 0 as the first is lower than, equal to or higher than the second. */
export const compareVersions = (a: string, b: string): number => {
  const [first, second] = [numbersOf(a), numbersOf(b)];
  for (let index = 0; index < Math.max(first.length, second.length); index++) {
    const difference = (first[index] ?? 0) - (second[index] ?? 0);
    if (difference !== 0) return difference;
  }
  return 0;
};
