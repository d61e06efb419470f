type RowBox = { top: number; height: number };

/**
 * The new index of a row that is dragged by `distance`, and how far each row moves to make room. The dragged row takes
 * another one's place once it covers half of it.
 */
export const makeRoom = (rows: readonly RowBox[], from: number, distance: number): { to: number; shifts: number[] } => {
  const { top, height } = rows[from] as RowBox;
  const middles = rows.map((row) => row.top + row.height / 2);
  const above = middles.findIndex((middle, index) => index < from && top + distance < middle);
  const below = middles.findLastIndex((middle, index) => index > from && top + distance + height > middle);
  const to = above >= 0 ? above : Math.max(from, below);

  const [one, next] = rows.slice(from > 0 ? from - 1 : from);
  const gap = one && next ? next.top - one.top - one.height : 0;
  const shifts = rows.map((_, index) => {
    if (index === from) return distance;
    if (index > from && index <= to) return -height - gap;
    return index < from && index >= to ? height + gap : 0;
  });
  return { to, shifts };
};
