import type { BlockButtonProps } from './BlockButton';

/** A plain `button`, since there are hundreds. Its focus ring lies inside, where the lane doesn't clip it. */
export const BlockButton = ({ id, column, label }: BlockButtonProps) => (
  <button
    type="button"
    tabIndex={-1}
    aria-label={label}
    data-block={id}
    data-column={column}
    className="pointer-events-none absolute inset-0 -outline-offset-2 rounded-sm"
  />
);
