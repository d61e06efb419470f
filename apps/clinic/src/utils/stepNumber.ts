export type StepBounds = {
  min?: number;
  max?: number;
  /** Told when a step passes a bound; unless it answers false, the step goes on from the other bound. */
  onWrap?: (direction: 1 | -1) => unknown;
};

/** The nearest multiple of `step` that is at least 1 away, within the bounds: from 7 by 10 to 10, then 20. */
export const stepNumber = (
  value: number | null | undefined,
  direction: 1 | -1,
  step: number,
  { min, max, onWrap }: StepBounds = {},
) => {
  const current = value ?? min ?? 0;
  const next = direction === 1 ? Math.ceil((current + 1) / step) * step : Math.floor((current - 1) / step) * step;
  if (onWrap && min !== undefined && max !== undefined) {
    const count = max - min + 1;
    if (next > max) return onWrap(1) === false ? max : min + ((next - min) % count);
    if (next < min) return onWrap(-1) === false ? min : max - ((max - next) % count);
  }
  return Math.min(max ?? Number.POSITIVE_INFINITY, Math.max(min ?? Number.NEGATIVE_INFINITY, next));
};
