import type { BlockButtonProps } from './BlockButton';

/** The browser's own, since there are hundreds. Its ring lies within it, where the lane doesn't cut it off. */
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
