const directions: Record<string, number> = { ArrowDown: 1, ArrowUp: -1 };

/** The element to which an up or down arrow key moves, among elements in any number of columns. */
export const nextInColumn = ({ key, target }: { key: string; target: unknown }, elements: readonly HTMLElement[]) => {
  const direction = directions[key];
  if (!direction) return undefined;
  const from = (target as HTMLElement).getBoundingClientRect();
  const [next] = elements
    .map((element) => {
      const { top, right } = element.getBoundingClientRect();
      return { element, away: (top - from.top) * direction, aside: Math.abs(right - from.right) };
    })
    .filter(({ away }) => away > 1)
    .sort((one, other) => one.away - other.away || one.aside - other.aside);
  return next?.element;
};
