export type DiffPart = { value: string; added: boolean; removed: boolean };

/** Longer texts are shown as replaced: the table below grows with the product of both lengths. */
const MAX_TOKENS = 1500;

const tokensOf = (text: string): string[] => text.match(/\s+|\S+/g) ?? [];

/** The removed, added and common words of two texts. White space counts as a word. */
export const wordDiff = (before: string, after: string): DiffPart[] => {
  const parts: DiffPart[] = [];
  const put = (value: string, { added = false, removed = false } = {}) => {
    const last = parts.at(-1);
    if (last && last.added === added && last.removed === removed) last.value += value;
    else if (value) parts.push({ value, added, removed });
  };

  const [old, young] = [tokensOf(before), tokensOf(after)];
  if (old.length + young.length > MAX_TOKENS) {
    put(before, { removed: true });
    put(after, { added: true });
    return parts;
  }

  // The length of the longest common subsequence of what follows old token i and young token j.
  const width = young.length + 1;
  const common = new Uint32Array((old.length + 1) * width);
  const at = (i: number, j: number) => common[i * width + j] ?? 0;
  for (let i = old.length - 1; i >= 0; i--) {
    for (let j = young.length - 1; j >= 0; j--) {
      common[i * width + j] = old[i] === young[j] ? at(i + 1, j + 1) + 1 : Math.max(at(i + 1, j), at(i, j + 1));
    }
  }

  let [i, j] = [0, 0];
  while (i < old.length && j < young.length) {
    if (old[i] === young[j]) {
      put(old[i] ?? '');
      i++;
      j++;
    } else if (at(i + 1, j) >= at(i, j + 1)) put(old[i++] ?? '', { removed: true });
    else put(young[j++] ?? '', { added: true });
  }
  for (const token of old.slice(i)) put(token, { removed: true });
  for (const token of young.slice(j)) put(token, { added: true });
  return parts;
};
